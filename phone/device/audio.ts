import { Buffer } from 'node:buffer';
import crypto from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { clearInterval, clearTimeout, now, setInterval, setTimeout } from './node';
import { SimulatedExpoEventEmitter, SimulatedExpoSharedObject } from './sharedObjects';

/** Duration of every simulated sound, in seconds. */
const SOUND_DURATION_S = 1.5;
/**
 * The phone reports a problem if the app does not release a removed sound player within this many
 * milliseconds, because the player would keep using memory.
 */
const PLAYER_RELEASE_TIMEOUT_MS = 1000;
/**
 * If more sound players than this exist at once, the phone reports a problem, because real Android
 * phones have a limit.
 */
const MAX_SOUND_PLAYERS = 40;
/**
 * Max number of seeks in one sound. More seeks mean that the app restarts the sound again and again
 * by mistake.
 */
const MAX_SEEKS_PER_SOUND = 20;
/**
 * After this time, Android mutes the sound that an app plays in the earpiece, unless the app has
 * opened the microphone for a voice call.
 */
const ANDROID_EARPIECE_MUTE_DELAY_MS = 6000;

interface AudioOptions {
  platform: 'android' | 'ios';
  folder: string;
  onProblem: (problem: string) => void;
}

interface AudioMode {
  allowsRecording: boolean;
  shouldRouteThroughEarpiece: boolean;
  interruptionMode: string;
}

/**
 * Simulates the native code of `expo-audio` and the app's own module for calls. Reports a problem
 * each time the app does something that fails on a real phone.
 */
export function simulateAudio({ platform, folder, onProblem }: AudioOptions) {
  const players = new Set<AudioPlayer>();
  /** Microphone streams that are open. Recorders are in `activeRecorders` instead. */
  const openMicrophones = new Set<AudioStream>();
  const deviceEvents = new SimulatedExpoEventEmitter();
  let hasHeadphones = false;
  let usesEarpiece = false;
  /** Whether the screen turns off while the user holds the phone to the ear. */
  let isScreenOffAtEar = false;
  let isLoudspeakerOn = false;
  /** The purpose of the audio session, such as "to record". Empty until the app sets a session. */
  let audioSession = '';
  const activeRecorders = new Set<AudioRecorder>();
  /**
   * A setting of the audio mode: whether the next recording on an iPhone silences other apps, such
   * as music players.
   */
  let silencesOtherApps = false;
  /** Whether other apps on the simulated iPhone are silenced at the moment. */
  let areIphoneAppsSilent = false;
  /**
   * Checks shortly after a recording that the app has reset the phone's audio, for example that
   * other apps are no longer muted. Cancelled if another recording begins.
   */
  let stateCheck: ReturnType<typeof setTimeout> | undefined;
  /**
   * Whether the app has silenced other apps, such as music players. On Android, the app's native
   * code silences them as long as the event `headphonesChange` has a listener.
   */
  const areOtherAppsSilent = (): boolean =>
    platform === 'ios' ? areIphoneAppsSilent : deviceEvents.listenerCount('headphonesChange') > 0;

  /**
   * Changes the audio session. Reports a problem if an iPhone's microphone is open, because a real
   * iPhone would stop the microphone without notifying the app.
   */
  function setAudioSession(next: string): void {
    if (platform === 'ios' && next !== audioSession && openMicrophones.size > 0) {
      onProblem('The microphone stops, because the app changes the audio session while recording');
    }
    audioSession = next;
  }

  let earpieceMuteTimer: ReturnType<typeof setTimeout> | undefined;
  const stopEarpieceMuteTimer = (): void => {
    clearTimeout(earpieceMuteTimer);
    earpieceMuteTimer = undefined;
  };
  /** Starts the timeout after which Android mutes the earpiece, unless a call uses the earpiece. */
  function startEarpieceMuteTimer(): void {
    if (platform === 'ios') return;
    if (!isLoudspeakerOn && [...openMicrophones].some((stream) => stream instanceof Microphone))
      return stopEarpieceMuteTimer();
    earpieceMuteTimer ??= setTimeout(() => {
      if (usesEarpiece && openMicrophones.size > 0) {
        onProblem('Android mutes the earpiece, because the microphone is not set up for calls');
      }
    }, ANDROID_EARPIECE_MUTE_DELAY_MS);
  }

  /**
   * A sound player. As in the real library, `remove` does not stop the sound: the app must also
   * call `pause` or `release`.
   */
  class AudioPlayer extends SimulatedExpoSharedObject {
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
      if (players.size > MAX_SOUND_PLAYERS) {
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
      this.assertNotReleased();
      if (platform === 'ios' && !audioSession) {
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
      this.assertNotReleased();
      this.playing = false;
      this.emitStatus();
    }
    replace(source: unknown): void {
      this.assertNotReleased();
      this.load(source);
    }
    async seekTo(seconds: number): Promise<void> {
      this.assertNotReleased();
      this.currentTime = seconds;
      this.seeks += 1;
      if (this.seeks === MAX_SEEKS_PER_SOUND)
        onProblem(`The app seeks ${MAX_SEEKS_PER_SOUND} times in one sound`);
      if (platform === 'ios' || !this.isLoaded) return;
      // Android's player buffers again after each seek. Until the buffer is full, the player
      // reports that it is not loaded.
      this.isLoaded = false;
      this.emitStatus();
      setTimeout(() => {
        this.isLoaded = true;
        this.emitStatus();
      }, 15);
    }
    remove(): void {
      this.assertNotReleased();
      setTimeout(() => {
        if (this.isReleased) return;
        const state = this.playing ? 'keeps playing' : 'keeps using memory';
        onProblem(`A player was removed but not released, so it ${state}`);
      }, PLAYER_RELEASE_TIMEOUT_MS);
    }
    setPlaybackRate(): void {}
    override release(): void {
      super.release();
      this.playing = false;
      players.delete(this);
      clearInterval(this.timer);
    }
    private load(source: unknown): void {
      // Check only `uri`, because sounds from an over-the-air update have no other fields.
      if (!(source as { uri?: string }).uri) return onProblem('The sound has no URI');
      setTimeout(() => {
        this.isLoaded = true;
        this.duration = SOUND_DURATION_S;
        this.emitStatus();
      }, 50);
    }
    private advance(seconds: number): void {
      if (!this.playing || !this.isLoaded) return;
      if (platform === 'android' && hasHeadphones && usesEarpiece) {
        onProblem('The sound plays in the earpiece although headphones are connected');
      }
      if (platform === 'android' && usesEarpiece && (isLoudspeakerOn || !this.isCallSound)) {
        onProblem(
          'The volume keys do not change this sound in the earpiece, because it is not marked as a call',
        );
      }
      if (usesEarpiece && !isLoudspeakerOn && !isScreenOffAtEar) {
        onProblem(
          'The screen is on while the phone is at the ear, which causes accidental touches',
        );
      }
      this.currentTime = Math.min(this.duration, this.currentTime + seconds);
      const didJustFinish = this.currentTime === this.duration;
      if (didJustFinish) this.playing = false;
      const isSilenceInCall = didJustFinish && platform === 'android' && openMicrophones.size > 0;
      if (isSilenceInCall && !areOtherAppsSilent()) {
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

  class AudioRecorder extends SimulatedExpoSharedObject {
    readonly id = crypto.randomUUID();
    uri = '';
    isRecording = false;
    private isPrepared = false;
    private startTime = 0;

    async prepareToRecordAsync(): Promise<void> {
      this.assertNotReleased();
      // Throw only on Android, because an iPhone lets the app prepare a recorder twice.
      if (this.isPrepared && platform === 'android') {
        throw new Error('AudioRecorder has already been prepared');
      }
      areIphoneAppsSilent = silencesOtherApps;
      await new Promise<void>((done) => setTimeout(done, 80));
      this.isPrepared = true;
      const file = path.join(folder, `recording-${crypto.randomUUID()}.aac`);
      this.uri = String(pathToFileURL(file));
      fs.writeFileSync(file, Buffer.alloc(4000, 1));
    }
    record(): void {
      this.assertNotReleased();
      if (!this.isPrepared) return;
      this.isRecording = true;
      activeRecorders.add(this);
      if (!areOtherAppsSilent()) onProblem('Other apps keep playing during a recording');
      this.startTime = now();
    }
    pause(): void {
      this.assertNotReleased();
      this.isRecording = false;
    }
    async stop(): Promise<void> {
      this.assertNotReleased();
      this.isPrepared = false;
      this.isRecording = false;
      activeRecorders.delete(this);
    }
    override release(): void {
      super.release();
      activeRecorders.delete(this);
      clearTimeout(stateCheck);
      stateCheck = setTimeout(() => {
        if (activeRecorders.size > 0 || openMicrophones.size > 0) return;
        if (areOtherAppsSilent()) onProblem('Other apps stay muted after a recording');
        if (platform === 'ios' && audioSession.startsWith('to record')) {
          onProblem(
            'The audio session is still set to recording, which reduces the quality in headphones',
          );
        }
      }, PLAYER_RELEASE_TIMEOUT_MS);
    }
    getStatus() {
      this.assertNotReleased();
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
  class AudioStream extends SimulatedExpoSharedObject {
    readonly id = crypto.randomUUID();
    readonly sampleRate = 16_000;
    readonly channels = 1;
    isStreaming = false;
    protected readonly purpose: string = 'to listen and be silent';
    private timer?: ReturnType<typeof setInterval>;

    async start(): Promise<void> {
      this.assertNotReleased();
      setAudioSession(this.purpose);
      this.isStreaming = true;
      openMicrophones.add(this);
      startEarpieceMuteTimer();
      this.timer = setInterval(() => {
        const data = new Float32Array(1600).buffer;
        this.emit('audioStreamBuffer', { data, sampleRate: 16_000, channels: 1, timestamp: now() });
      }, 100);
    }
    stop(): void {
      this.isStreaming = false;
      openMicrophones.delete(this);
      startEarpieceMuteTimer();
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
        usesEarpiece = mode.shouldRouteThroughEarpiece;
        silencesOtherApps = mode.interruptionMode === 'doNotMix';
        if (mode.allowsRecording) clearTimeout(stateCheck);
        stopEarpieceMuteTimer();
        if (platform === 'ios' && !mode.allowsRecording && activeRecorders.size > 0) {
          onProblem('The recording stops, because the app sets the audio session to playback');
        }
        setAudioSession(
          mode.allowsRecording ? `to record${usesEarpiece ? ' at the ear' : ''}` : 'to sound',
        );
      },
      async setIsAudioActiveAsync(isActive: boolean) {
        areIphoneAppsSilent &&= isActive;
        if (!isActive) players.forEach((player) => player.playing && player.pause());
      },
    },
    callSound: {
      Microphone,
      ...(platform === 'android' ? androidCallSound : {}),
      async setLoudspeaker(isOn: boolean) {
        isLoudspeakerOn = isOn;
        startEarpieceMuteTimer();
      },
      darkenAtEar: async (isOn: boolean) => void (isScreenOffAtEar = isOn),
      hasHeadphones: () => hasHeadphones,
      addListener: deviceEvents.addListener.bind(deviceEvents),
    },
    /** Connects or disconnects wireless headphones. */
    setHeadphones: (isOn: boolean) => {
      hasHeadphones = isOn;
      deviceEvents.emit('headphonesChange');
      if (isOn) return;
      players.forEach((player) => {
        if (player.playing && player.pausesWithHeadphones) player.pause();
      });
    },
    isMicrophoneOpen: () => openMicrophones.size > 0,
    isScreenOffAtEar: () => isScreenOffAtEar,
    /**
     * Simulates an alarm or another phone call, which closes the microphone and does not reopen it.
     */
    interrupt: () => openMicrophones.forEach((stream) => stream.stop()),
    countPlayingSounds: () => [...players].filter(({ playing }) => playing).length,
  };
}

export type SimulatedAudio = ReturnType<typeof simulateAudio>;
