import { createSoundOutput } from './createSoundOutput';
import { createSoundRoute } from './createSoundRoute';
import { hasEarpiece } from './earpiece';
import { CANCELS_ECHO } from './listenToMicrophone';
import { OwnVoice } from './OwnVoice';
import { RoomLink } from './RoomLink';
import { SpeechQueue } from './SpeechQueue';
import type { RoomEvent, RoomEvents, RoomListener, RoomParams } from './types';
import type { FromRoom, ToRoom } from './wire';

/** What is told of an end that no server has given a code. */
const UNREACHABLE = -100;
const MICROPHONE_GONE = -101;

/** What the user wants, also while there is no microphone or no sound yet. */
export interface Wishes {
  isMuted: boolean;
  isOnLoudspeaker: boolean;
  volume: number;
}

/** One stay in the room, from the wish to enter on. Once it is over it tells nobody anything. */
export class Visit {
  private isOver = false;
  private hasEntered = false;
  private readonly startedAt = Date.now();
  private readonly members = new Set<string>();
  private readonly output = createSoundOutput();
  private readonly soundRoute = createSoundRoute();
  private readonly speech: SpeechQueue;
  private readonly voice: OwnVoice;
  private readonly link: RoomLink;
  private reports?: ReturnType<typeof setInterval>;

  constructor(
    url: string,
    params: RoomParams,
    private readonly wishes: Wishes,
    private readonly tell: RoomListener,
  ) {
    this.setVolume();
    this.speech = new SpeechQueue(this.output, (id) => this.send({ type: 'played', id }));
    this.voice = new OwnVoice({
      isMuted: () => wishes.isMuted,
      isEchoing: () => this.isEchoing(),
      send: (frame) => this.link.send(frame),
      onLost: () =>
        this.finish('onError', { errCode: MICROPHONE_GONE, errMsg: '麦克风停止工作，通话已结束' }),
    });
    this.link = new RoomLink(url, params, {
      onMessage: (message) => this.take(message),
      onBroken: (since) => this.tell('onConnectionLost', { since }),
      onLost: () => this.lose(),
    });
  }

  /** The role would hear itself, and take it for an interruption. */
  private isEchoing(): boolean {
    const isLoud = this.wishes.isOnLoudspeaker || !hasEarpiece;
    return !CANCELS_ECHO && isLoud && this.speech.isSpeaking;
  }

  private take(message: FromRoom): void {
    switch (message.type) {
      case 'entered':
        // After a lost connection it is still the same stay.
        if (this.hasEntered) return this.tell('onConnectionRecovery', {});
        this.hasEntered = true;
        return this.tell('onEnterRoom', { result: Math.max(1, Date.now() - this.startedAt) });
      case 'refused':
        if (this.hasEntered) return this.finish('onExitRoom', { reason: message.code });
        return this.finish('onEnterRoom', { result: message.code });
      case 'closed':
        return this.finish('onExitRoom', { reason: message.reason });
      case 'sign':
        return undefined;
      case 'memberEntered':
        if (this.members.has(message.userId)) return;
        this.members.add(message.userId);
        return this.tell('onRemoteUserEnterRoom', { userId: message.userId });
      case 'memberLeft':
        this.members.delete(message.userId);
        return this.tell('onRemoteUserLeaveRoom', { userId: message.userId });
      case 'command':
        return this.tell('onRecvCustomCmdMsg', { cmdID: message.cmdId, message: message.message });
      case 'play':
        return this.speech.say(message.id, message.url);
      case 'hush':
        return this.speech.hush();
    }
  }

  private lose(): void {
    if (!this.hasEntered) return this.finish('onEnterRoom', { result: UNREACHABLE });
    this.finish('onError', { errCode: UNREACHABLE, errMsg: '连接已断开，通话已结束' });
  }

  private finish<Event extends RoomEvent>(event: Event, params: RoomEvents[Event]): void {
    this.leave();
    this.tell(event, params);
  }

  async startAudio(): Promise<void> {
    // First, as a change beneath an open microphone may silence it.
    await this.route(this.wishes.isOnLoudspeaker);
    if (!this.isOver) await this.voice.open();
  }

  async route(toLoudspeaker: boolean): Promise<void> {
    if (!this.isOver) await this.soundRoute.lead(toLoudspeaker);
  }

  setVolume(): void {
    this.output.setVolume(this.wishes.volume);
  }

  reportVolumes(intervalMs: number): void {
    clearInterval(this.reports);
    if (!this.isOver) this.reports = setInterval(() => this.report(), intervalMs);
  }

  private report(): void {
    const volume = this.output.getVolume();
    const others =
      volume === undefined ? [] : [...this.members].map((userId) => ({ userId, volume }));
    const userVolumes = [{ userId: '', volume: this.voice.takeVolume() }, ...others];
    this.tell('onUserVoiceVolume', { userVolumes });
  }

  /** Answers whether the user is still there to say something. */
  send(message: ToRoom): boolean {
    if (!this.isOver) this.link.send(message);
    return !this.isOver;
  }

  /** Closes the microphone and the sound at once. Answers whether there was anything to leave. */
  leave(): boolean {
    if (this.isOver) return false;
    this.isOver = true;
    clearInterval(this.reports);
    // First, as an iPhone puts its sound to rest with the microphone.
    this.speech.hush();
    this.voice.close();
    this.output.close();
    this.link.close();
    this.soundRoute.end();
    return true;
  }
}
