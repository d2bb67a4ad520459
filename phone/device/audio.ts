import { Buffer } from 'node:buffer';
import crypto from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { clearInterval, clearTimeout, now, setInterval, setTimeout } from './node';
import { EventEmitter, SharedObject } from './sharedObjects';

/** Seconds that every sound lasts. */
const DURATION = 1.5;
/** After this many milliseconds a sound that was taken off the list should have been let go. */
const GRACE = 1000;
/** How many players an Android phone has room for. */
const MOST_PLAYERS = 40;
/** More steps than anybody makes in one sound. */
const MOST_SEEKS = 20;
/** For so many milliseconds Android leaves the earpiece to an app that has no call. */
const EAR_IS_LEFT_FOR = 6000;

interface AudioOptions {
  platform: 'android' | 'ios';
  /** Where recordings go. */
  folder: string;
  onProblem: (problem: string) => void;
}

interface AudioMode {
  allowsRecording: boolean;
  shouldRouteThroughEarpiece: boolean;
  interruptionMode: string;
}

/** Sounds and recordings with the rules of `expo-audio`'s native half, and the app's own for calls. */
export function createAudio({ platform, folder, onProblem }: AudioOptions) {
  const players = new Set<AudioPlayer>();
  /** What hears the user now. */
  const streams = new Set<AudioStream>();
  const devices = new EventEmitter();
  let hasHeadphones = false;
  let isAtEar = false;
  /** Whether the screen is dark when something lies on it. */
  let isDarkAtEar = false;
  /** Whether a call is for somebody away from the ear. */
  let isLoud = false;
  /** What the phone takes its sound for. */
  let purpose = '';
  const recording = new Set<AudioRecorder>();
  /** Whether an iPhone's other apps pause for its microphone, and whether they do so now. */
  let isAlone = false;
  let isIphoneSilent = false;
  /** Looks what is left of a recording, unless the next one begins. */
  let lookBack: ReturnType<typeof setTimeout> | undefined;
  /** An Android's other apps pause for as long as somebody listens to the app's own module. */
  const areOthersSilent = (): boolean =>
    platform === 'ios' ? isIphoneSilent : devices.listenerCount('headphonesChange') > 0;

  /** It stops whatever listens, and an iPhone tells nobody. */
  function setPurpose(next: string): void {
    if (platform === 'ios' && next !== purpose && streams.size > 0) {
      onProblem('The microphone falls silent, as the sound gets another purpose beneath it');
    }
    purpose = next;
  }

  let loss: ReturnType<typeof setTimeout> | undefined;
  const keepEar = (): void => {
    clearTimeout(loss);
    loss = undefined;
  };
  /** Android looks whenever something begins or ends to listen. */
  function lookForCall(): void {
    if (platform === 'ios') return;
    if (!isLoud && [...streams].some((stream) => stream instanceof Microphone)) return keepEar();
    loss ??= setTimeout(() => {
      if (isAtEar && streams.size > 0) {
        onProblem('The earpiece falls silent, as the microphone is not one for calls');
      }
    }, EAR_IS_LEFT_FOR);
  }

  /** Sounds on until it is paused or released; `remove` only takes it off the library's list. */
  class AudioPlayer extends SharedObject {
    readonly id = crypto.randomUUID();
    volume = 1;
    muted = false;
    loop = false;
    playing = false;
    isLoaded = false;
    currentTime = 0;
    duration = 0;
    isOfCall = false;
    /** Whether it pauses when the headphones go. iPhones see to that. */
    pausesWithHeadphones = platform === 'ios';
    private seeks = 0;
    private ticks?: ReturnType<typeof setInterval>;

    constructor(source: unknown, updateInterval = 500) {
      super();
      players.add(this);
      if (players.size > MOST_PLAYERS) {
        onProblem(`${players.size} sounds are held at once, so an Android phone falls silent`);
      }
      this.ticks = setInterval(() => this.move(updateInterval / 1000), updateInterval);
      if (source) this.load(source);
    }
    get paused(): boolean {
      return !this.playing;
    }
    get currentStatus() {
      const { id, playing, isLoaded, currentTime, duration, loop, muted: mute } = this;
      const state = { playbackState: isLoaded ? 'ready' : 'idle', didJustFinish: false };
      return { id, playing, isLoaded, currentTime, duration, loop, mute, ...state };
    }
    play(): void {
      this.use();
      if (platform === 'ios' && !purpose) {
        onProblem(
          'With its ring switch off an iPhone is silent, as nobody said what the sound is for',
        );
      }
      if (platform === 'android' && !this.duration) {
        onProblem('Other apps are silenced for a sound that may never come');
      }
      if (this.currentTime >= this.duration) this.currentTime = 0;
      this.playing = true;
      this.tell();
    }
    pause(): void {
      this.use();
      this.playing = false;
      this.tell();
    }
    replace(source: unknown): void {
      this.use();
      this.load(source);
    }
    async seekTo(seconds: number): Promise<void> {
      this.use();
      this.currentTime = seconds;
      this.seeks += 1;
      if (this.seeks === MOST_SEEKS) onProblem(`A sound is begun anew ${MOST_SEEKS} times`);
      if (platform === 'ios' || !this.isLoaded) return;
      // Android's player fills itself anew after each step, and counts as not loaded meanwhile.
      this.isLoaded = false;
      this.tell();
      setTimeout(() => {
        this.isLoaded = true;
        this.tell();
      }, 15);
    }
    remove(): void {
      this.use();
      setTimeout(() => {
        if (this.isReleased) return;
        const state = this.playing ? 'goes on sounding' : 'keeps its place in the phone';
        onProblem(`A sound was removed and never released, so it ${state}`);
      }, GRACE);
    }
    setPlaybackRate(): void {}
    override release(): void {
      super.release();
      this.playing = false;
      players.delete(this);
      clearInterval(this.ticks);
    }
    private load(source: unknown): void {
      // What comes with an update is a file, and has no other address.
      if (!(source as { uri?: string }).uri) return onProblem('A sound has no address');
      setTimeout(() => {
        this.isLoaded = true;
        this.duration = DURATION;
        this.tell();
      }, 50);
    }
    private move(seconds: number): void {
      if (!this.playing || !this.isLoaded) return;
      if (platform === 'android' && hasHeadphones && isAtEar) {
        onProblem('The earpiece sounds beside the headphones, which hear nothing');
      }
      if (platform === 'android' && isAtEar && (isLoud || !this.isOfCall)) {
        onProblem('At the ear no key makes this sound louder, as it is not one of calls');
      }
      if (isAtEar && !isLoud && !isDarkAtEar) {
        onProblem('The screen is lit at the ear, where a cheek presses its buttons');
      }
      this.currentTime = Math.min(this.duration, this.currentTime + seconds);
      const didJustFinish = this.currentTime === this.duration;
      if (didJustFinish) this.playing = false;
      const isQuiet = didJustFinish && platform === 'android' && streams.size > 0;
      if (isQuiet && !areOthersSilent()) {
        onProblem('Other apps sound between two sentences, as nobody keeps them silent');
      }
      this.tell({ didJustFinish });
    }
    private tell(more = {}): void {
      if (!this.isReleased) this.emit('playbackStatusUpdate', { ...this.currentStatus, ...more });
    }
  }

  class AudioRecorder extends SharedObject {
    readonly id = crypto.randomUUID();
    uri = '';
    isRecording = false;
    private isPrepared = false;
    private begin = 0;

    async prepareToRecordAsync(): Promise<void> {
      this.use();
      // Android's, not the iPhone's.
      if (this.isPrepared && platform === 'android') {
        throw new Error('AudioRecorder has already been prepared');
      }
      isIphoneSilent = isAlone;
      await new Promise<void>((done) => setTimeout(done, 80));
      this.isPrepared = true;
      const file = path.join(folder, `recording-${crypto.randomUUID()}.aac`);
      this.uri = String(pathToFileURL(file));
      fs.writeFileSync(file, Buffer.alloc(4000, 1));
    }
    record(): void {
      this.use();
      if (!this.isPrepared) return;
      this.isRecording = true;
      recording.add(this);
      if (!areOthersSilent()) onProblem("Other apps' music sounds into a recording");
      this.begin = now();
    }
    pause(): void {
      this.use();
      this.isRecording = false;
    }
    async stop(): Promise<void> {
      this.use();
      this.isPrepared = false;
      this.isRecording = false;
      recording.delete(this);
    }
    override release(): void {
      super.release();
      recording.delete(this);
      clearTimeout(lookBack);
      lookBack = setTimeout(() => {
        if (recording.size > 0 || streams.size > 0) return;
        if (areOthersSilent()) onProblem('Other apps stay silent after a recording');
        if (platform === 'ios' && purpose.startsWith('to record')) {
          onProblem('The sound stays set to recording, so headphones sound like a phone');
        }
      }, GRACE);
    }
    getStatus() {
      this.use();
      const durationMillis = this.isRecording ? now() - this.begin : 0;
      return {
        canRecord: this.isPrepared,
        isRecording: this.isRecording,
        durationMillis,
        metering: -20,
      };
    }
  }

  /** The microphone of a call. The room is quiet. */
  class AudioStream extends SharedObject {
    readonly id = crypto.randomUUID();
    readonly sampleRate = 16_000;
    readonly channels = 1;
    isStreaming = false;
    protected readonly purpose: string = 'to listen and be silent';
    private ticks?: ReturnType<typeof setInterval>;

    async start(): Promise<void> {
      this.use();
      setPurpose(this.purpose);
      this.isStreaming = true;
      streams.add(this);
      lookForCall();
      this.ticks = setInterval(() => {
        const data = new Float32Array(1600).buffer;
        this.emit('audioStreamBuffer', { data, sampleRate: 16_000, channels: 1, timestamp: now() });
      }, 100);
    }
    stop(): void {
      this.isStreaming = false;
      streams.delete(this);
      lookForCall();
      clearInterval(this.ticks);
    }
    override release(): void {
      this.stop();
      super.release();
    }
  }

  class Microphone extends AudioStream {
    protected override readonly purpose = 'to talk';
  }

  return {
    module: {
      AudioPlayer,
      AudioRecorder,
      AudioStream,
      setAudioModeAsync: async (mode: AudioMode) => {
        isAtEar = mode.shouldRouteThroughEarpiece;
        isAlone = mode.interruptionMode === 'doNotMix';
        if (mode.allowsRecording) clearTimeout(lookBack);
        keepEar();
        if (platform === 'ios' && !mode.allowsRecording && recording.size > 0) {
          onProblem('A recording is cut off, as the phone is set to playing beneath it');
        }
        setPurpose(mode.allowsRecording ? `to record${isAtEar ? ' at the ear' : ''}` : 'to sound');
      },
      async setIsAudioActiveAsync(isActive: boolean) {
        isIphoneSilent &&= isActive;
        if (!isActive) players.forEach((player) => player.playing && player.pause());
      },
    },
    callSound: {
      Microphone,
      ...(platform === 'android' && {
        soundAsCall: async (player: AudioPlayer) => void (player.isOfCall = true),
        pauseWithHeadphones: async (player: AudioPlayer) =>
          void (player.pausesWithHeadphones = true),
      }),
      async setLoudspeaker(isOn: boolean) {
        isLoud = isOn;
        lookForCall();
      },
      darkenAtEar: async (isOn: boolean) => void (isDarkAtEar = isOn),
      hasHeadphones: () => hasHeadphones,
      addListener: devices.addListener.bind(devices),
    },
    /** Headphones without a cable. */
    wearHeadphones: (isOn: boolean) => {
      hasHeadphones = isOn;
      devices.emit('headphonesChange');
      if (isOn) return;
      players.forEach((player) => {
        if (player.playing && player.pausesWithHeadphones) player.pause();
      });
    },
    isListening: () => streams.size > 0,
    isDarkAtEar: () => isDarkAtEar,
    /** An alarm or another call takes the microphone, and gives it back to nobody who had it. */
    interrupt: () => streams.forEach((stream) => stream.stop()),
    /** How many sounds are playing now. */
    countSounding: () => [...players].filter(({ playing }) => playing).length,
  };
}

export type Audio = ReturnType<typeof createAudio>;
