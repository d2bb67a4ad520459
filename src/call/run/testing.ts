import { AxiosError, type AxiosResponse, CanceledError } from 'axios';
import { apiClient, type ApiRequestOptions } from '@/core/api';
import type { CallRoom, RoomListener, RoomParams } from '@/platform/call-room';

/** Everything that a call waits for takes so long. */
export const STEP = 100;
const pass = <T>(result?: T, ms = STEP) =>
  new Promise<T>((resolve) => setTimeout(() => resolve(result as T), ms));

/** A room that the test drives. It may be entered again and again. */
export class DrivenRoom implements CallRoom {
  listener?: RoomListener;
  entered: RoomParams | undefined = undefined;
  isMicrophoneOpen = false;
  isMuted = false;
  isOnSpeaker = false;
  /** What the user's device has told the agent. */
  readonly commands: { type: number; payload: { message?: string } }[] = [];

  constructor(private readonly broken: ReadonlySet<keyof CallRoom>) {}

  private try(step: keyof CallRoom): void {
    if (this.broken.has(step)) throw new Error(`${step} does not work`);
  }

  readonly tell: RoomListener = (event, params) => this.listener?.(event, params);
  /** The agent reports what it does, or what was said. */
  report = (type: number, payload: object, sender = 'agent') =>
    this.tell('onRecvCustomCmdMsg', {
      cmdID: 1,
      message: JSON.stringify({ type, payload, sender }),
    });

  registerListener(listener: RoomListener) {
    this.listener = listener;
  }
  unRegisterAllListener() {
    this.listener = undefined;
  }
  async enterRoom(params: RoomParams) {
    this.entered = params;
    void this.letIn(params);
  }
  private async letIn(params: RoomParams) {
    await pass();
    if (this.entered !== params) return;
    if (this.broken.has('enterRoom')) return this.tell('onEnterRoom', { result: -5 });
    this.tell('onEnterRoom', { result: STEP });
    await pass();
    if (this.entered === params) this.tell('onRemoteUserEnterRoom', { userId: 'agent' });
  }
  async startLocalAudio() {
    const visit = this.entered;
    await pass();
    this.try('startLocalAudio');
    this.isMicrophoneOpen = !!visit && this.entered === visit;
  }
  async muteLocalAudio(muted: boolean) {
    this.try('muteLocalAudio');
    this.isMuted = muted;
  }
  async setAudioRoute(toSpeaker: boolean) {
    this.try('setAudioRoute');
    this.isOnSpeaker = toSpeaker;
  }
  async setAudioPlayoutVolume() {}
  async enableAudioVolumeEvaluation() {
    await pass();
  }
  async sendCustomCmdMsg(_cmdId: number, message: string) {
    this.try('sendCustomCmdMsg');
    this.commands.push(JSON.parse(message));
  }
  async exitRoom() {
    if (!this.entered) return;
    this.entered = undefined;
    this.isMicrophoneOpen = false;
    this.tell('onExitRoom', { reason: 0 });
    this.try('exitRoom');
  }
  destroy() {
    this.entered = undefined;
    this.isMicrophoneOpen = false;
  }
}

const refusal = (status: number, message: string) =>
  new AxiosError('', '', undefined, undefined, { status, data: { message } } as AxiosResponse);

type Path = 'start' | 'stop' | 'heartbeat' | 'speak';

/** The server's side of calls: which sessions run, and what it was told. */
export class CallServer {
  readonly running = new Set<string>();
  readonly requests: { path: string; body: Record<string, unknown> }[] = [];
  /** The statuses with which requests fail. */
  readonly faults: Partial<Record<Path, number>> = {};
  /** How long the next request hangs on the line before it gets here. */
  delay = 0;
  minutesLeft = 5;
  uid = 'me';
  private count = 0;

  constructor() {
    jest.spyOn(apiClient, 'get').mockImplementation(() => pass({}) as never);
    jest
      .spyOn(apiClient, 'post')
      .mockImplementation(
        (path, body, options) => this.answer(path, body as never, options) as never,
      );
  }

  bodiesOf = (path: Path) =>
    this.requests.filter((request) => request.path === path).map(({ body }) => body);

  private async answer(
    address: string,
    body: Record<string, unknown>,
    options?: ApiRequestOptions,
  ): Promise<unknown> {
    const { delay } = this;
    this.delay = 0;
    if (delay) await pass(undefined, delay);
    if (options?.signal?.aborted) throw new CanceledError();
    const path = address.split('/').at(-1) as Path;
    this.requests.push({ path, body });
    let id = '';
    if (path === 'start' && !this.faults.start) {
      this.count += 1;
      id = `c${this.count}`;
      // A user has one call at a time.
      this.running.clear();
      this.running.add(id);
    }
    await pass();
    const status = this.faults[path];
    if (status) throw refusal(status, 'The server says no');
    if (path === 'stop') this.running.delete(body.id as string);
    if (path === 'heartbeat') return { remainingCallMinutes: this.minutesLeft };
    const { uid } = this;
    return { id, sessionId: `s-${id}`, taskId: 't', uid, userSig: 'sig', sdkAppId: 1, roomId: 7 };
  }
}
