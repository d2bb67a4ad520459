/**
 * Fake players and recorders for tests, in place of `expo-audio`. They have the same limits as the
 * native code on Android and iOS.
 */

interface Status {
  isLoaded: boolean;
  playing: boolean;
  currentTime: number;
  duration: number;
  didJustFinish: boolean;
  error: string | null;
}

type StatusListener = (status: Partial<Status>) => void;

/** The fake players and recorders that the app has created but not released. */
export const fakeAudioInstances = {
  players: new Set<FakePlayer>(),
  recorders: new Set<FakeRecorder>(),
};

/** Android cannot create more players than this. */
const MAX_AUDIO_PLAYERS = 40;

export const getPlayingSounds = (): string[] =>
  [...fakeAudioInstances.players].flatMap(({ isPlaying, source }) =>
    isPlaying && source ? [source] : [],
  );

function stopAllPlayers(): void {
  fakeAudioInstances.players.forEach((player) => (player.isPlaying = false));
}

export class FakePlayer {
  source: string | null = null;
  isPlaying = false;
  volume = 1;
  isLoaded = false;
  private readonly listeners = new Set<StatusListener>();

  constructor(
    source: string | null,
    private readonly options: { keepAudioSessionActive?: boolean },
  ) {
    if (fakeAudioInstances.players.size >= MAX_AUDIO_PLAYERS) throw new Error('Too many players');
    fakeAudioInstances.players.add(this);
    if (source) this.load(source);
  }

  private load(source: string): void {
    this.source = source;
    setTimeout(() => {
      this.isLoaded = true;
      this.report();
    }, 10);
  }

  report(changes: Partial<Status> = {}): void {
    const { isLoaded, isPlaying } = this;
    const status = {
      isLoaded,
      playing: isPlaying,
      currentTime: 0,
      duration: 3,
      didJustFinish: false,
      error: null,
      ...changes,
    };
    this.listeners.forEach((listener) => listener(status));
  }

  finish(): void {
    this.isPlaying = false;
    this.report({ didJustFinish: true });
  }

  private checkNotReleased(): void {
    if (!fakeAudioInstances.players.has(this))
      throw new Error('Unable to find the native shared object');
  }

  get playing(): boolean {
    this.checkNotReleased();
    return this.isPlaying;
  }

  addListener(_event: string, listener: StatusListener) {
    this.listeners.add(listener);
    return { remove: () => this.listeners.delete(listener) };
  }

  play(): void {
    this.checkNotReleased();
    if (!this.isLoaded)
      throw new Error('Android would pause other apps for a sound that may never load');
    this.isPlaying = true;
    this.report();
  }

  pause(): void {
    this.checkNotReleased();
    this.isPlaying = false;
    // As on iPhones, deactivating the audio session stops the sounds of all players.
    if (!this.options.keepAudioSessionActive) setTimeout(stopAllPlayers, 100);
    this.report();
  }

  /** As on iPhones, loading another sound pauses the player. */
  replace(source: string): void {
    this.checkNotReleased();
    this.isPlaying = false;
    this.load(source);
  }

  async seekTo(): Promise<void> {
    this.checkNotReleased();
  }

  /** Does not free the player. As in the real library, only `release` does. */
  remove(): void {
    this.checkNotReleased();
  }

  release(): void {
    this.checkNotReleased();
    fakeAudioInstances.players.delete(this);
  }
}

export class FakeRecorder {
  readonly uri = `file:///cache/${Math.random()}.aac`;
  isPrepared = false;
  isRecording = false;

  constructor() {
    fakeAudioInstances.recorders.add(this);
  }

  private checkNotReleased(): void {
    if (!fakeAudioInstances.recorders.has(this))
      throw new Error('Unable to find the native shared object');
  }

  async prepareToRecordAsync(): Promise<void> {
    this.checkNotReleased();
    await new Promise((resolve) => setTimeout(resolve, 50));
    if (this.isPrepared) throw new Error('AudioRecorderAlreadyPreparedException');
    this.isPrepared = true;
  }

  record(): void {
    this.checkNotReleased();
    this.isRecording = this.isPrepared;
  }

  async stop(): Promise<void> {
    this.checkNotReleased();
    this.isPrepared = false;
    this.isRecording = false;
  }

  getStatus() {
    this.checkNotReleased();
    return { durationMillis: this.isRecording ? 2000 : 0, metering: -20 };
  }

  release(): void {
    this.checkNotReleased();
    fakeAudioInstances.recorders.delete(this);
  }
}

/** Lets tests control the simulated microphone of voice calls. */
export const fakeMicrophone = {
  /**
   * Simulates the user speaking. While the microphone is open, `FakeMicrophoneStream` replaces this
   * function with one that sends samples to the app.
   */
  speak: (): void => undefined,
  /** Whether a phone call uses the microphone, which prevents the app from opening it. */
  isTaken: false,
  openCount: 0,
};

export class FakeMicrophoneStream {
  private listener: (event: { data: ArrayBuffer; sampleRate: number }) => void = () => undefined;

  addListener(_event: string, listener: typeof this.listener): void {
    this.listener = listener;
  }

  async start(): Promise<void> {
    if (fakeMicrophone.isTaken) throw new Error('The session cannot be activated');
    fakeMicrophone.openCount += 1;
    fakeMicrophone.speak = () => this.listener({ data: new ArrayBuffer(4), sampleRate: 16_000 });
  }

  /** Also stops all sounds, as iPhones do when the microphone closes. */
  stop(): void {
    fakeMicrophone.speak = () => undefined;
    stopAllPlayers();
  }

  release(): void {}
}

export const fakeExpoAudio = {
  AudioModule: { AudioRecorder: FakeRecorder },
  AudioQuality: {},
  IOSOutputFormat: {},
  setAudioModeAsync: jest.fn(
    async (_mode: { allowsRecording: boolean; shouldRouteThroughEarpiece: boolean }) => undefined,
  ),
  setIsAudioActiveAsync: async (_isActive: boolean) => undefined,
  createAudioPlayer: (source: string | null, options: object) => new FakePlayer(source, options),
};
