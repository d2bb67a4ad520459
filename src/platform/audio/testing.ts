/** The sound of a phone, for tests: what its libraries do below the app, on both systems. */

interface Status {
  isLoaded: boolean;
  playing: boolean;
  currentTime: number;
  duration: number;
  didJustFinish: boolean;
  error: string | null;
}

type Tell = (event: Partial<Status>) => void;

/** All that was made and not released. */
export const alive = { players: new Set<FakePlayer>(), recorders: new Set<FakeRecorder>() };

/** Android has no more than this. */
const MOST_PLAYERS = 40;

/** The sounds that can be heard now. */
export const heard = (): string[] =>
  [...alive.players].flatMap(({ isPlaying, source }) => (isPlaying && source ? [source] : []));

export class FakePlayer {
  source: string | null = null;
  isPlaying = false;
  volume = 1;
  isLoaded = false;
  private tell: Tell = () => undefined;

  constructor(
    source: string | null,
    private readonly options: { keepAudioSessionActive?: boolean },
  ) {
    if (alive.players.size >= MOST_PLAYERS) throw new Error('No sound is left');
    alive.players.add(this);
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
    this.tell({
      isLoaded,
      playing: isPlaying,
      currentTime: 0,
      duration: 3,
      didJustFinish: false,
      error: null,
      ...changes,
    });
  }

  /** It goes on to its end. */
  finish(): void {
    this.isPlaying = false;
    this.report({ didJustFinish: true });
  }

  private use(): void {
    if (!alive.players.has(this)) throw new Error('Unable to find the native shared object');
  }

  get playing(): boolean {
    this.use();
    return this.isPlaying;
  }

  addListener(_event: string, tell: Tell): void {
    this.tell = tell;
  }

  play(): void {
    this.use();
    if (!this.isLoaded) throw new Error('Other apps are silenced for a sound that may never come');
    this.isPlaying = true;
    this.report();
  }

  pause(): void {
    this.use();
    this.isPlaying = false;
    // An iPhone switches its sound off, unless something is heard by then.
    if (!this.options.keepAudioSessionActive)
      setTimeout(() => alive.players.forEach((player) => (player.isPlaying = false)), 100);
    this.report();
  }

  /** On iPhones it pauses what waits for its sound. */
  replace(source: string): void {
    this.use();
    this.isPlaying = false;
    this.load(source);
  }

  async seekTo(): Promise<void> {
    this.use();
  }

  /** Takes it off a list, and no more. */
  remove(): void {
    this.use();
  }

  release(): void {
    this.use();
    alive.players.delete(this);
  }
}

export class FakeRecorder {
  readonly uri = `file:///cache/${Math.random()}.aac`;
  isPrepared = false;
  isRecording = false;

  constructor() {
    alive.recorders.add(this);
  }

  private use(): void {
    if (!alive.recorders.has(this)) throw new Error('Unable to find the native shared object');
  }

  async prepareToRecordAsync(): Promise<void> {
    this.use();
    await new Promise((resolve) => setTimeout(resolve, 50));
    if (this.isPrepared) throw new Error('AudioRecorderAlreadyPreparedException');
    this.isPrepared = true;
  }

  record(): void {
    this.use();
    this.isRecording = this.isPrepared;
  }

  async stop(): Promise<void> {
    this.use();
    this.isPrepared = false;
    this.isRecording = false;
  }

  getStatus() {
    this.use();
    return { durationMillis: this.isRecording ? 2000 : 0, metering: -20 };
  }

  release(): void {
    this.use();
    alive.recorders.delete(this);
  }
}

/** What the microphone of a call hears. */
export const microphone = {
  /** The open one says something. */
  speak: (): void => undefined,
  /** During a phone call it cannot be opened. */
  isTaken: false,
  openings: 0,
};

export class FakeStream {
  private tell: (event: { data: ArrayBuffer; sampleRate: number }) => void = () => undefined;

  addListener(_event: string, tell: typeof this.tell): void {
    this.tell = tell;
  }

  async start(): Promise<void> {
    if (microphone.isTaken) throw new Error('The session cannot be activated');
    microphone.openings += 1;
    microphone.speak = () => this.tell({ data: new ArrayBuffer(4), sampleRate: 16_000 });
  }

  /** On iPhones all sound ends with it. */
  stop(): void {
    microphone.speak = () => undefined;
    alive.players.forEach((player) => (player.isPlaying = false));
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
