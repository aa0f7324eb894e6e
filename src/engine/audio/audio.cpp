#include "engine/audio/audio.hpp"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "engine/core/calls.hpp"
#include "engine/files/files.hpp"

namespace engine {

namespace audio {

constexpr int rate = 48000;                         // Hz, of the silent device
constexpr int leastRate = 1000, mostRate = 384000;  // Hz, the sample rates that a file may have
/// The longest sound that is loaded into memory, about six minutes. A damaged file may claim to last for years.
constexpr sf_count_t mostFrames = 1 << 24;

/// Reads a file as 16-bit stereo. Mono is doubled, because OpenAL would play it at another loudness.
class Decoder {
 public:
  explicit Decoder(const std::string& path) : file_(sf_open(path.c_str(), SFM_READ, &info_)) {}
  ~Decoder() { sf_close(file_); }
  Decoder(const Decoder&) = delete;

  bool good() const {
    return file_ && info_.frames > 0 && info_.channels <= 2 && rate() >= leastRate && rate() <= mostRate;
  }
  int rate() const { return info_.samplerate; }
  sf_count_t frames() const { return info_.frames; }
  bool seek(sf_count_t frame) { return sf_seek(file_, frame, SEEK_SET) >= 0; }
  /// Reads up to `frames` pairs of samples, and returns how many it has read.
  sf_count_t read(short* to, sf_count_t frames) {
    const sf_count_t got = std::max<sf_count_t>(0, sf_readf_short(file_, to, frames));
    if (info_.channels == 1)
      for (sf_count_t i = got; i-- > 0;) to[2 * i] = to[2 * i + 1] = to[i];
    return got;
  }

 private:
  SF_INFO info_{};
  SNDFILE* file_;
};

void setSamples(ALuint buffer, const std::vector<short>& samples, sf_count_t frames, int rate) {
  alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), static_cast<ALsizei>(frames * 2 * sizeof(short)), rate);
}

}  // namespace audio

Sound::~Sound() {
  if (auto living = living_.lock()) {
    --*living;
    if (buffer_) alDeleteBuffers(1, &buffer_);
  }
}

/// The sound card, or a device whose samples are pulled at the pace of the frame clock.
struct Audio::Output {
  Output(const Files& files, bool silent) {
    setenv("ALSOFT_LOGLEVEL", "0", 0);  // a missing sound card is not worth a message
    setenv("ALSOFT_CONF", files.path("assets/openal.conf", Directory::resource).c_str(), 0);  // short buffers
    if (!silent) device = alcOpenDevice(nullptr);
    pulled = !device;
    const ALCint format[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, audio::rate, 0};
    if (pulled) device = alcLoopbackOpenDeviceSOFT(nullptr);
    context = alcCreateContext(device, pulled ? format : nullptr);
    alcMakeContextCurrent(context);
  }
  ~Output() {
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
  }

  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  bool pulled = false;  // true for the silent device
  double owed = 0;      // the fraction of a sample that is carried over to the next frame
};

struct Audio::Channel {
  static constexpr int bufferCount = 16;  // a quarter of a second each, so that music outlasts a slow scene change

  ~Channel() { silence(); }

  void play() {
    if (!paused) alSourcePlay(source);
  }

  /// Takes the buffers of a stream that have been played off its queue.
  void reclaim() {
    ALint processed = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &processed);
    for (; processed > 0; --processed) {
      alSourceUnqueueBuffers(source, 1, &spare.emplace_back());
      ALint bytes = 0;
      alGetBufferi(spare.back(), AL_SIZE, &bytes);
      queueStart += 1000.0 * bytes / (2 * sizeof(short)) / decoder->rate();
    }
  }

  /// Decodes up to `wanted` frames into `samples`, rewinding as often as the stream loops. Returns how many it got.
  sf_count_t decode(sf_count_t wanted) {
    samples.resize(2 * wanted);
    sf_count_t got = 0;
    bool rewound = false;
    while (got < wanted && !drained) {
      const auto part = decoder->read(samples.data() + 2 * got, wanted - got);
      got += part;
      if (part == 0) {
        drained = loops == 0 || rewound || !decoder->seek(0);
        if (loops > 0) --loops;
      }
      rewound = part == 0;
    }
    return got;
  }

  /// Decodes ahead into at most `most` free buffers, and queues them.
  void fill(int most) {
    reclaim();
    for (; most > 0 && !spare.empty() && !drained; --most) {
      const sf_count_t got = decode(decoder->rate() / 4);
      if (got == 0) break;
      audio::setSamples(spare.back(), samples, got, decoder->rate());
      alSourceQueueBuffers(source, 1, &spare.back());
      spare.pop_back();
    }
  }

  /// Opens a file and queues its beginning. Returns false if it cannot be read.
  bool openStream(const std::string& path, int repeats) {
    auto opened = std::make_unique<audio::Decoder>(path);
    if (!opened->good()) return false;
    decoder = std::move(opened);
    alSourcei(source, AL_LOOPING, false);
    alGenBuffers(bufferCount, buffers);
    spare.assign(buffers, buffers + bufferCount);
    loops = repeats;
    drained = false;
    fill(2);
    return true;
  }

  /// Keeps a stream supplied. Returns false once the sound has played to its end.
  bool keepPlaying() {
    if (decoder) fill(1);
    ALint state = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (state != AL_STOPPED) return true;
    ALint queued = 0;
    if (decoder) alGetSourcei(source, AL_BUFFERS_QUEUED, &queued);
    if (queued > 0) play();  // the stream ran dry, because a frame took longer than its buffers last
    return queued > 0;
  }

  void seek(double milliseconds) {
    if (!decoder) return alSourcef(source, AL_SEC_OFFSET, static_cast<float>(milliseconds / 1000));
    alSourceStop(source);
    reclaim();
    queueStart = milliseconds;
    decoder->seek(static_cast<sf_count_t>(milliseconds / 1000 * decoder->rate()));
    drained = false;
    fill(2);
    play();
  }

  void silence() {
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);
    if (decoder) {
      alDeleteBuffers(bufferCount, buffers);
      spare.clear();
      decoder.reset();
    }
    sound.reset();
    queueStart = 0;
  }

  void setGain(double value) {
    gain = std::clamp(value, 0.0, 1.0);
    alSourcef(source, AL_GAIN, static_cast<float>(gain));
  }

  /// Sets the gain of a running fade for the frame clock. Returns true when a fade-out has reached its end.
  bool advanceFade(double now) {
    if (!fade.running) return false;
    const double done = std::min(1.0, (now - fade.begin) / fade.time);
    setGain(fade.from + (fade.to - fade.from) * done);
    fade.running = done < 1;
    return !fade.running && fade.stops;
  }

  ALuint source = 0;
  SoundRef sound;  // null while the channel is free
  bool paused = false;
  double gain = 1;
  double left = 0;  // ms until a limited duration is over; 0 without a limit
  std::function<void(bool)> onComplete;

  struct Fade {
    double from = 0, to = 0, begin = 0, time = 0;
    bool running = false, stops = false;
  } fade;

  // The rest is used for a stream only.
  std::unique_ptr<audio::Decoder> decoder;
  ALuint buffers[bufferCount];
  std::vector<ALuint> spare;  // the buffers that are not queued
  std::vector<short> samples;
  double queueStart = 0;  // ms of the stream that lie before its first queued buffer
  int loops = 0;          // the repeats that are left
  bool drained = false;   // everything has been decoded
};

Audio::Audio(const Files& files, bool silent) : files_(files), output_(std::make_unique<Output>(files, silent)) {
  for (int i = 0; i < channelCount; ++i) alGenSources(1, &channels_.emplace_back(std::make_unique<Channel>())->source);
}

Audio::~Audio() {
  channels_.clear();
  living_.reset();
}

SoundRef Audio::load(const std::string& file, Directory directory) {
  audio::Decoder decoder(files_.path(file, directory));
  if (!decoder.good() || decoder.frames() > audio::mostFrames) return nullptr;
  std::vector<short> samples(2 * decoder.frames());
  const auto frames = decoder.read(samples.data(), decoder.frames());
  if (frames == 0) return nullptr;
  const SoundRef sound = newSound(1000.0 * frames / decoder.rate());
  alGenBuffers(1, &sound->buffer_);
  audio::setSamples(sound->buffer_, samples, frames, decoder.rate());
  return sound;
}

SoundRef Audio::openStream(const std::string& file, Directory directory) {
  const std::string path = files_.path(file, directory);
  const audio::Decoder decoder(path);
  if (!decoder.good()) return nullptr;
  const SoundRef sound = newSound(1000.0 * decoder.frames() / decoder.rate());
  sound->path_ = path;
  return sound;
}

SoundRef Audio::newSound(double length) {
  SoundRef sound(new Sound);
  sound->length_ = length;
  sound->living_ = living_;
  ++*living_;
  return sound;
}

int Audio::play(const SoundRef& sound, PlayOptions options) {
  const int number = options.channel ? options.channel : findFreeChannel();
  if (!sound || number < 1 || number > channelCount) return 0;
  Channel& channel = *channels_[number - 1];
  if (channel.sound) end(channel, false);
  if (sound->buffer_) {
    alSourcei(channel.source, AL_LOOPING, options.loops < 0);
    for (int i = 0; i <= std::max(0, options.loops); ++i) alSourceQueueBuffers(channel.source, 1, &sound->buffer_);
  } else if (!channel.openStream(sound->path_, options.loops)) {
    return 0;
  }
  channel.sound = sound;
  channel.paused = false;
  channel.left = options.duration;
  channel.onComplete = std::move(options.onComplete);
  channel.fade = {};
  alSourcef(channel.source, AL_PITCH, 1);
  channel.setGain(options.fadein > 0 ? 0 : options.volume);
  if (options.fadein > 0) fade(number, options.fadein, options.volume);
  channel.play();
  return number;
}

int Audio::findFreeChannel() const {
  for (int number = reservedChannels + 1; number <= channelCount; ++number)
    if (!channels_[number - 1]->sound) return number;
  return 0;
}

Audio::Channel* Audio::active(int channel) const {
  if (channel < 1 || channel > channelCount || !channels_[channel - 1]->sound) return nullptr;
  return channels_[channel - 1].get();
}

bool Audio::isActive(int channel) const { return active(channel); }

void Audio::pause(int number) {
  auto* channel = active(number);
  if (!channel || channel->paused) return;
  channel->paused = true;
  alSourcePause(channel->source);
}

void Audio::resume(int number) {
  auto* channel = active(number);
  if (!channel || !channel->paused) return;
  channel->paused = false;
  channel->play();
}

void Audio::stop(int number) {
  if (auto* channel = active(number)) end(*channel, false);
}

void Audio::end(Channel& channel, bool completed) {
  channel.silence();
  if (channel.onComplete) ended_.emplace_back(std::exchange(channel.onComplete, nullptr), completed);
}

double Audio::volume(int number) const {
  const auto* channel = active(number);
  return channel ? channel->gain : 0;
}

void Audio::setVolume(int number, double volume) {
  if (auto* channel = active(number)) {
    channel->fade = {};
    channel->setGain(volume);
  }
}

void Audio::fade(int number, double time, double volume) {
  if (auto* channel = active(number))
    channel->fade = {channel->gain, std::clamp(volume, 0.0, 1.0), now_, std::max(time, 1.0), true, false};
}

void Audio::fadeOut(int number, double time) {
  fade(number, time, 0);
  if (auto* channel = active(number)) channel->fade.stops = true;
}

void Audio::seek(int number, double milliseconds) {
  auto* channel = active(number);
  if (channel && milliseconds >= 0 && milliseconds < channel->sound->length()) channel->seek(milliseconds);
}

std::optional<double> Audio::position(int number) const {
  const auto* channel = active(number);
  if (!channel) return {};
  ALdouble offsetAndLatency[2] = {};  // seconds
  alGetSourcedvSOFT(channel->source, AL_SEC_OFFSET_LATENCY_SOFT, offsetAndLatency);
  const double heard = channel->queueStart + 1000 * (offsetAndLatency[0] - offsetAndLatency[1]);
  return std::fmod(std::max(0.0, heard), channel->sound->length());
}

void Audio::setPitch(int number, double pitch) {
  if (auto* channel = active(number); channel && pitch > 0)
    alSourcef(channel->source, AL_PITCH, static_cast<float>(pitch));
}

void Audio::setMasterVolume(double volume) { alListenerf(AL_GAIN, static_cast<float>(std::clamp(volume, 0.0, 1.0))); }

void Audio::step(double now) {
  const double elapsed = now - now_;
  now_ = now;
  for (auto& channel : channels_) {
    if (!channel->sound) continue;
    if (channel->advanceFade(now)) {
      end(*channel, false);
    } else if (channel->left > 0 && !channel->paused) {
      channel->left -= elapsed;
      if (channel->left <= 0) end(*channel, true);
    }
  }
  pull(elapsed);
  for (auto& channel : channels_)
    if (channel->sound && !channel->paused && !channel->keepPlaying()) end(*channel, true);
  std::swap(ended_, calling_);  // a callback may stop other sounds
  for (auto& [call, completed] : calling_) protect([&] { call(completed); });
  calling_.clear();
}

void Audio::pull(double milliseconds) {
  if (!output_->pulled) return;
  output_->owed += milliseconds * audio::rate / 1000;
  const int count = static_cast<int>(output_->owed);
  output_->owed -= count;
  mix_.assign(2 * count, 0);
  const bool anything = std::any_of(channels_.begin(), channels_.end(), [](auto& c) { return c->sound != nullptr; });
  for (int done = 0; anything && done < count;) {
    const int part = std::min(count - done, audio::rate / 4);
    alcRenderSamplesSOFT(output_->device, mix_.data() + 2 * done, part);
    done += part;
    for (auto& channel : channels_)
      if (channel->decoder) channel->fill(2);
  }
}

void Audio::suspend() {
  if (!output_->pulled) alcDevicePauseSOFT(output_->device);
}

void Audio::resume() {
  if (!output_->pulled) alcDeviceResumeSOFT(output_->device);
}

}  // namespace engine
