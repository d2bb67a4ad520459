import { Buffer } from 'node:buffer';
import crypto from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { clearInterval, clearTimeout, now, setInterval, setTimeout } from './node';
import { EventEmitter, SharedObject } from './sharedObjects';

/** Duration of every simulated sound, in seconds. */
const DURATION = 1.5;
/** A player must be released within this time after `remove`, in milliseconds. */
const GRACE = 1000;
/** Max number of players that an Android phone can hold at once. */
const MOST_PLAYERS = 40;
/** More seeks than this in one sound mean that the app restarts the sound in a loop. */
const MOST_SEEKS = 20;
/** After this many milliseconds, Android takes the earpiece from apps without a call. */
const EAR_IS_LEFT_FOR = 6000;

interface AudioOptions {
  platform: 'android' | 'ios';
  /** The folder for recordings. */
  folder: string;
  onProblem: (problem: string) => void;
}

interface AudioMode {
  allowsRecording: boolean;
  shouldRouteThroughEarpiece: boolean;
  interruptionMode: string;
}

/**
 * Simulates the native half of `expo-audio` and the app's own module for calls. Reports violations
 * of the phone's rules.
 */
export function createAudio({ platform, folder, onProblem }: AudioOptions) {
  const players = new Set<AudioPlayer>();
  /** Open microphones of calls. */
  const streams = new Set<AudioStream>();
  const devices = new EventEmitter();
  let hasHeadphones = false;
  let isAtEar = false;
  /** Whether the proximity sensor turns the screen off. */
  let isScreenOffAtEar = false;
  /** Whether the call uses the loudspeaker. */
  let isLoud = false;
  /** The current audio session: for playing, recording or calls. Empty until the app sets one. */
  let purpose = '';
  const recording = new Set<AudioRecorder>();
  /**
   * Whether recordings are set to silence an iPhone's other apps, and whether those apps are silent
   * now.
   */
  let isAlone = false;
  let isIphoneSilent = false;
  /** Checks the audio state after a recording has ended, unless another recording begins. */
  let lookBack: ReturnType<typeof setTimeout> | undefined;
  /** On Android, the app's own module silences other apps while it has listeners. */
  const areOthersSilent = (): boolean =>
    platform === 'ios' ? isIphoneSilent : devices.listenerCount('headphonesChange') > 0;

  /**
   * Changing the audio session stops open microphones. An iPhone reports this to nobody, so the app
   * would not notice.
   */
  function setPurpose(next: string): void {
    if (platform === 'ios' && next !== purpose && streams.size > 0) {
      onProblem('The microphone stops, because the app changes the audio session while recording');
    }
    purpose = next;
  }

  let loss: ReturnType<typeof setTimeout> | undefined;
  const keepEar = (): void => {
    clearTimeout(loss);
    loss = undefined;
  };
  /** Android checks for a call whenever a microphone opens or closes. */
  function lookForCall(): void {
    if (platform === 'ios') return;
    if (!isLoud && [...streams].some((stream) => stream instanceof Microphone)) return keepEar();
    loss ??= setTimeout(() => {
      if (isAtEar && streams.size > 0) {
        onProblem('Android mutes the earpiece, because the microphone is not set up for calls');
      }
    }, EAR_IS_LEFT_FOR);
  }

  /** Plays until paused or released. `remove` only removes the player from the library's list. */
  class AudioPlayer extends SharedObject {
    readonly id = crypto.randomUUID();
    volume = 1;
    muted = false;
    loop = false;
    playing = false;
    isLoaded = false;
    currentTime = 0;
    duration = 0;
    isCallSound = false;
    /** Whether playback pauses when headphones are disconnected. iPhones do that by default. */
    pausesWithHeadphones = platform === 'ios';
    private seeks = 0;
    private timer?: ReturnType<typeof setInterval>;

    constructor(source: unknown, updateInterval = 500) {
      super();
      players.add(this);
      if (players.size > MOST_PLAYERS) {
        onProblem(`${players.size} audio players exist at once, which is too many for Android`);
      }
      this.timer = setInterval(() => this.advance(updateInterval / 1000), updateInterval);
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
          'The app plays a sound without setting the audio session, so a muted iPhone stays silent',
        );
      }
      if (platform === 'android' && !this.duration) {
        onProblem('The app plays a sound before it has loaded, which already silences other apps');
      }
      if (this.currentTime >= this.duration) this.currentTime = 0;
      this.playing = true;
      this.emitStatus();
    }
    pause(): void {
      this.use();
      this.playing = false;
      this.emitStatus();
    }
    replace(source: unknown): void {
      this.use();
      this.load(source);
    }
    async seekTo(seconds: number): Promise<void> {
      this.use();
      this.currentTime = seconds;
      this.seeks += 1;
      if (this.seeks === MOST_SEEKS) onProblem(`The app seeks ${MOST_SEEKS} times in one sound`);
      if (platform === 'ios' || !this.isLoaded) return;
      // Android's player buffers again after each seek, and reports that it is not loaded
      // meanwhile.
      this.isLoaded = false;
      this.emitStatus();
      setTimeout(() => {
        this.isLoaded = true;
        this.emitStatus();
      }, 15);
    }
    remove(): void {
      this.use();
      setTimeout(() => {
        if (this.isReleased) return;
        const state = this.playing ? 'keeps playing' : 'keeps using memory';
        onProblem(`A player was removed but not released, so it ${state}`);
      }, GRACE);
    }
    setPlaybackRate(): void {}
    override release(): void {
      super.release();
      this.playing = false;
      players.delete(this);
      clearInterval(this.timer);
    }
    private load(source: unknown): void {
      // Assets that came with an update are local files and only have a `uri`.
      if (!(source as { uri?: string }).uri) return onProblem('The sound has no URI');
      setTimeout(() => {
        this.isLoaded = true;
        this.duration = DURATION;
        this.emitStatus();
      }, 50);
    }
    private advance(seconds: number): void {
      if (!this.playing || !this.isLoaded) return;
      if (platform === 'android' && hasHeadphones && isAtEar) {
        onProblem('The sound plays in the earpiece although headphones are connected');
      }
      if (platform === 'android' && isAtEar && (isLoud || !this.isCallSound)) {
        onProblem(
          'The volume keys do not change this sound in the earpiece, because it is not marked as a call',
        );
      }
      if (isAtEar && !isLoud && !isScreenOffAtEar) {
        onProblem(
          'The screen is on while the phone is at the ear, which causes accidental touches',
        );
      }
      this.currentTime = Math.min(this.duration, this.currentTime + seconds);
      const didJustFinish = this.currentTime === this.duration;
      if (didJustFinish) this.playing = false;
      const isQuiet = didJustFinish && platform === 'android' && streams.size > 0;
      if (isQuiet && !areOthersSilent()) {
        onProblem(
          'Other apps play between two sentences of a call, because the app does not silence them',
        );
      }
      this.emitStatus({ didJustFinish });
    }
    private emitStatus(more = {}): void {
      if (!this.isReleased) this.emit('playbackStatusUpdate', { ...this.currentStatus, ...more });
    }
  }

  class AudioRecorder extends SharedObject {
    readonly id = crypto.randomUUID();
    uri = '';
    isRecording = false;
    private isPrepared = false;
    private startTime = 0;

    async prepareToRecordAsync(): Promise<void> {
      this.use();
      // Only Android rejects a second call.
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
      if (!areOthersSilent()) onProblem('Other apps keep playing during a recording');
      this.startTime = now();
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
        if (areOthersSilent()) onProblem('Other apps stay muted after a recording');
        if (platform === 'ios' && purpose.startsWith('to record')) {
          onProblem(
            'The audio session is still set to recording, which reduces the quality in headphones',
          );
        }
      }, GRACE);
    }
    getStatus() {
      this.use();
      const durationMillis = this.isRecording ? now() - this.startTime : 0;
      return {
        canRecord: this.isPrepared,
        isRecording: this.isRecording,
        durationMillis,
        metering: -20,
      };
    }
  }

  /** A microphone that sends silence. */
  class AudioStream extends SharedObject {
    readonly id = crypto.randomUUID();
    readonly sampleRate = 16_000;
    readonly channels = 1;
    isStreaming = false;
    protected readonly purpose: string = 'to listen and be silent';
    private timer?: ReturnType<typeof setInterval>;

    async start(): Promise<void> {
      this.use();
      setPurpose(this.purpose);
      this.isStreaming = true;
      streams.add(this);
      lookForCall();
      this.timer = setInterval(() => {
        const data = new Float32Array(1600).buffer;
        this.emit('audioStreamBuffer', { data, sampleRate: 16_000, channels: 1, timestamp: now() });
      }, 100);
    }
    stop(): void {
      this.isStreaming = false;
      streams.delete(this);
      lookForCall();
      clearInterval(this.timer);
    }
    override release(): void {
      this.stop();
      super.release();
    }
  }

  class Microphone extends AudioStream {
    protected override readonly purpose = 'to talk';
  }

  const androidCallSound = {
    soundAsCall: async (player: AudioPlayer) => {
      player.isCallSound = true;
    },
    pauseWithHeadphones: async (player: AudioPlayer) => {
      player.pausesWithHeadphones = true;
    },
  };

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
          onProblem('The recording stops, because the app sets the audio session to playback');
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
      ...(platform === 'android' ? androidCallSound : {}),
      async setLoudspeaker(isOn: boolean) {
        isLoud = isOn;
        lookForCall();
      },
      darkenAtEar: async (isOn: boolean) => void (isScreenOffAtEar = isOn),
      hasHeadphones: () => hasHeadphones,
      addListener: devices.addListener.bind(devices),
    },
    /** Connects or disconnects wireless headphones. */
    setHeadphones: (isOn: boolean) => {
      hasHeadphones = isOn;
      devices.emit('headphonesChange');
      if (isOn) return;
      players.forEach((player) => {
        if (player.playing && player.pausesWithHeadphones) player.pause();
      });
    },
    isMicrophoneOpen: () => streams.size > 0,
    isScreenOffAtEar: () => isScreenOffAtEar,
    /**
     * Simulates an alarm or another phone call, which closes the microphone and does not reopen it.
     */
    interrupt: () => streams.forEach((stream) => stream.stop()),
    /** Returns how many sounds are playing. */
    countPlayingSounds: () => [...players].filter(({ playing }) => playing).length,
  };
}

export type Audio = ReturnType<typeof createAudio>;
