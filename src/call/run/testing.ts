import { AxiosError, type AxiosResponse, CanceledError } from 'axios';
import { apiClient, type ApiRequestOptions } from '@/core/api';
import type { CallRoom, CallRoomListener, CallRoomParams } from '@/platform/call-room';

export const FAKE_CALL_STEP_DURATION_MS = 100;
const delay = <T>(result?: T, ms = FAKE_CALL_STEP_DURATION_MS) =>
  new Promise<T>((resolve) => setTimeout(() => resolve(result as T), ms));

/**
 * A fake call room without audio, whose events are emitted by tests. The app can enter the room
 * repeatedly.
 */
export class FakeCallRoom implements CallRoom {
  listener?: CallRoomListener;
  entered: CallRoomParams | undefined = undefined;
  isMicrophoneOpen = false;
  isMuted = false;
  isOnSpeaker = false;
  /** The commands that the app has sent to the AI agent. */
  readonly commands: { type: number; payload: { message?: string } }[] = [];

  constructor(private readonly failing: ReadonlySet<keyof CallRoom>) {}

  private throwIfFailing(method: keyof CallRoom): void {
    if (this.failing.has(method)) throw new Error(`${method} has failed`);
  }

  readonly emit: CallRoomListener = (event, params) => this.listener?.(event, params);
  /** Emits a message from the AI agent: its state or a subtitle. */
  sendFromAgent = (type: number, payload: object, sender = 'agent') =>
    this.emit('onRecvCustomCmdMsg', {
      cmdID: 1,
      message: JSON.stringify({ type, payload, sender }),
    });

  registerListener(listener: CallRoomListener) {
    this.listener = listener;
  }
  unRegisterAllListener() {
    this.listener = undefined;
  }
  async enterRoom(params: CallRoomParams) {
    this.entered = params;
    void this.admit(params);
  }
  private async admit(params: CallRoomParams) {
    await delay();
    if (this.entered !== params) return;
    if (this.failing.has('enterRoom')) return this.emit('onEnterRoom', { result: -5 });
    this.emit('onEnterRoom', { result: FAKE_CALL_STEP_DURATION_MS });
    await delay();
    if (this.entered === params) this.emit('onRemoteUserEnterRoom', { userId: 'agent' });
  }
  async startLocalAudio() {
    const enteredRoom = this.entered;
    await delay();
    this.throwIfFailing('startLocalAudio');
    this.isMicrophoneOpen = !!enteredRoom && this.entered === enteredRoom;
  }
  async muteLocalAudio(muted: boolean) {
    this.throwIfFailing('muteLocalAudio');
    this.isMuted = muted;
  }
  async setAudioRoute(toSpeaker: boolean) {
    this.throwIfFailing('setAudioRoute');
    this.isOnSpeaker = toSpeaker;
  }
  async setAudioPlayoutVolume() {}
  async enableAudioVolumeEvaluation() {
    await delay();
  }
  async sendCustomCmdMsg(_cmdId: number, message: string) {
    this.throwIfFailing('sendCustomCmdMsg');
    this.commands.push(JSON.parse(message));
  }
  async exitRoom() {
    if (!this.entered) return;
    this.entered = undefined;
    this.isMicrophoneOpen = false;
    this.emit('onExitRoom', { reason: 0 });
    this.throwIfFailing('exitRoom');
  }
  destroy() {
    this.entered = undefined;
    this.isMicrophoneOpen = false;
  }
}

const createHttpError = (status: number, message: string) =>
  new AxiosError('', '', undefined, undefined, { status, data: { message } } as AxiosResponse);

type CallApiOperation = 'start' | 'stop' | 'heartbeat' | 'speak';

/** Each new instance mocks `apiClient`, and answers its requests. */
export class FakeCallServer {
  readonly running = new Set<string>();
  readonly requests: { path: string; body: Record<string, unknown> }[] = [];
  /** The HTTP error status of each request that fails. */
  readonly faults: Partial<Record<CallApiOperation, number>> = {};
  /** The time that the next request needs to reach the server, in milliseconds. */
  requestDelay = 0;
  minutesLeft = 5;
  uid = 'me';
  private count = 0;

  constructor() {
    jest.spyOn(apiClient, 'get').mockImplementation(() => delay({}) as never);
    jest
      .spyOn(apiClient, 'post')
      .mockImplementation(
        (path, body, options) => this.answer(path, body as never, options) as never,
      );
  }

  bodiesOf = (path: CallApiOperation) =>
    this.requests.filter((request) => request.path === path).map(({ body }) => body);

  private async answer(
    address: string,
    body: Record<string, unknown>,
    options?: ApiRequestOptions,
  ): Promise<unknown> {
    const { requestDelay } = this;
    this.requestDelay = 0;
    if (requestDelay) await delay(undefined, requestDelay);
    if (options?.signal?.aborted) throw new CanceledError();
    const path = address.split('/').at(-1) as CallApiOperation;
    this.requests.push({ path, body });
    let id = '';
    if (path === 'start' && !this.faults.start) {
      this.count += 1;
      id = `c${this.count}`;
      // A new call ends the user's other call.
      this.running.clear();
      this.running.add(id);
    }
    await delay();
    const status = this.faults[path];
    if (status) throw createHttpError(status, 'The server says no');
    if (path === 'stop') this.running.delete(body.id as string);
    if (path === 'heartbeat') return { remainingCallMinutes: this.minutesLeft };
    const { uid } = this;
    return { id, sessionId: `s-${id}`, taskId: 't', uid, userSig: 'sig', sdkAppId: 1, roomId: 7 };
  }
}
