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

constexpr int rate = 48000;
constexpr int leastRate = 1000, mostRate = 384000;  // of a file
constexpr sf_count_t mostFrames = 1 << 24;  // of a sound in memory, some six minutes: a damaged file may claim years

/// Reads a file as 16-bit stereo: the mixer plays mono at another loudness.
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
  explicit Output(bool silent) {
    setenv("ALSOFT_LOGLEVEL", "0", 0);  // no sound card is no error here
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
  bool pulled = false;
  double owed = 0;  // samples, below 1
};

struct Audio::Channel {
  static constexpr int bufferCount = 16;  // a quarter of a second each: music outlasts a slow scene change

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

  /// Decodes ahead into at most `most` free buffers.
  void fill(int most) {
    reclaim();
    const sf_count_t wanted = decoder->rate() / 4;
    samples.resize(2 * wanted);
    for (; most > 0 && !spare.empty() && !drained; --most) {
      sf_count_t got = 0;
      for (bool rewound = false; got < wanted && !drained;) {
        const auto part = decoder->read(samples.data() + 2 * got, wanted - got);
        got += part;
        if (part == 0) {
          drained = loops == 0 || rewound || !decoder->seek(0);
          if (loops > 0) --loops;
        }
        rewound = part == 0;
      }
      if (got == 0) break;
      audio::setSamples(spare.back(), samples, got, decoder->rate());
      alSourceQueueBuffers(source, 1, &spare.back());
      spare.pop_back();
    }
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

  void setGain(double value) { alSourcef(source, AL_GAIN, static_cast<float>(gain = std::clamp(value, 0.0, 1.0))); }

  ALuint source = 0;
  SoundRef sound;  // while it is active
  bool paused = false;
  double gain = 1;
  double left = 0;  // of a limited duration
  std::function<void(bool)> onComplete;

  struct Fade {
    double from = 0, to = 0, begin = 0, time = 0;
    bool running = false, stops = false;
  } fade;

  std::unique_ptr<audio::Decoder> decoder;  // of a stream
  ALuint buffers[bufferCount];
  std::vector<ALuint> spare;
  std::vector<short> samples;
  double queueStart = 0;  // ms of the stream that lie before its first queued buffer
  int loops = 0;
  bool drained = false;
};

Audio::Audio(const Files& files, bool silent) : files_(files), output_(std::make_unique<Output>(silent)) {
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
  SoundRef sound(new Sound);
  alGenBuffers(1, &sound->buffer_);
  audio::setSamples(sound->buffer_, samples, frames, decoder.rate());
  sound->length_ = 1000.0 * frames / decoder.rate();
  sound->living_ = living_;
  ++*living_;
  return sound;
}

SoundRef Audio::openStream(const std::string& file, Directory directory) {
  const std::string path = files_.path(file, directory);
  const audio::Decoder decoder(path);
  if (!decoder.good()) return nullptr;
  SoundRef sound(new Sound);
  sound->path_ = path;
  sound->length_ = 1000.0 * decoder.frames() / decoder.rate();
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
  } else {
    channel.decoder = std::make_unique<audio::Decoder>(sound->path_);
    if (!channel.decoder->good()) return channel.decoder.reset(), 0;
    alSourcei(channel.source, AL_LOOPING, false);
    alGenBuffers(Channel::bufferCount, channel.buffers);
    channel.spare.assign(channel.buffers, channel.buffers + Channel::bufferCount);
    channel.loops = options.loops;
    channel.drained = false;
    channel.fill(2);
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
  return channel >= 1 && channel <= channelCount && channels_[channel - 1]->sound ? channels_[channel - 1].get()
                                                                                  : nullptr;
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
  for (auto& each : channels_) {
    Channel& channel = *each;
    if (!channel.sound) continue;
    if (auto& fade = channel.fade; fade.running) {
      const double done = std::min(1.0, (now - fade.begin) / fade.time);
      channel.setGain(fade.from + (fade.to - fade.from) * done);
      fade.running = done < 1;
      if (!fade.running && fade.stops) {
        end(channel, false);
        continue;
      }
    }
    if (channel.left > 0 && !channel.paused && (channel.left -= elapsed) <= 0) end(channel, true);
  }
  pull(elapsed);
  for (auto& each : channels_) {
    Channel& channel = *each;
    if (!channel.sound || channel.paused) continue;
    if (channel.decoder) channel.fill(1);
    ALint state = 0;
    alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
    if (state != AL_STOPPED) continue;
    ALint queued = 0;
    if (channel.decoder) alGetSourcei(channel.source, AL_BUFFERS_QUEUED, &queued);
    if (queued > 0)
      channel.play();  // the loop stood still for longer than the buffers last
    else
      end(channel, true);
  }
  std::swap(ended_, telling_);
  for (auto& [call, completed] : telling_) protect([&] { call(completed); });
  telling_.clear();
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
