import { createSoundOutput } from './createSoundOutput';
import { createAudioOutputSelector } from './createAudioOutputSelector';
import { hasEarpiece } from './earpiece';
import { HAS_ECHO_CANCELLATION } from './listenToMicrophone';
import { ReconnectingCallSocket } from './ReconnectingCallSocket';
import { SpeechQueue } from './SpeechQueue';
import type { CallRoomEvent, CallRoomEvents, CallRoomListener, CallRoomParams } from './types';
import { VoiceSender } from './VoiceSender';
import { VolumeReporter } from './VolumeReporter';
import type { CallMessageFromApp, CallMessageFromServer } from './protocol';

/** Error codes for failures on this device. The server uses other codes. */
const SERVER_UNREACHABLE_CODE = -100;
const MICROPHONE_LOST_CODE = -101;

// `errMsg` is a translation key.
const MICROPHONE_ERROR = { errCode: MICROPHONE_LOST_CODE, errMsg: '麦克风停止工作，通话已结束' };
const CONNECTION_ERROR = { errCode: SERVER_UNREACHABLE_CODE, errMsg: '连接已断开，通话已结束' };

/** The sound settings with which the user enters the room of a call. */
export interface CallSoundSettings {
  readonly isMuted: boolean;
  readonly isOnLoudspeaker: boolean;
  /** The volume of the role's voice, from 0 to 100. */
  readonly volume: number;
}

/**
 * A connection to the room of a call, which the constructor opens. After the connection has ended,
 * the listener gets no more events.
 */
export class CallRoomConnection {
  private isOver = false;
  private hasEntered = false;
  private isMuted: boolean;
  private isOnLoudspeaker: boolean;
  private readonly startedAt = Date.now();
  /**
   * The ids of the other members. Remains correct after a reconnect, because the server then
   * repeats the messages that the app has missed.
   */
  private readonly memberIds = new Set<string>();
  private readonly output = createSoundOutput();
  private readonly soundRoute = createAudioOutputSelector();
  private readonly speech: SpeechQueue;
  private readonly voice: VoiceSender;
  private readonly connection: ReconnectingCallSocket;
  private readonly volumeReporter: VolumeReporter;

  constructor(
    url: string,
    params: CallRoomParams,
    settings: CallSoundSettings,
    private readonly listener: CallRoomListener,
  ) {
    this.isMuted = settings.isMuted;
    this.isOnLoudspeaker = settings.isOnLoudspeaker;
    this.setVolume(settings.volume);
    this.speech = new SpeechQueue(this.output, (id) => this.send({ type: 'played', id }));
    this.voice = new VoiceSender({
      isMuted: () => this.isMuted,
      isEchoing: () => this.isEchoing(),
      send: (frame) => this.connection.send(frame),
      onLost: () => this.leaveAndNotify('onError', MICROPHONE_ERROR),
    });
    this.connection = new ReconnectingCallSocket(url, params, {
      onMessage: (message) => this.handleMessage(message),
      onBroken: (since) => this.notify('onConnectionLost', { since }),
      onLost: () => this.handleConnectionLost(),
    });
    this.volumeReporter = new VolumeReporter(
      {
        takeLocalUserVolume: () => this.voice.takeMaxVolume(),
        getRoleVolume: () => this.output.getVolume(),
      },
      this.memberIds,
      this.notify,
    );
    // Connect last, because the event handlers use the fields that are set above.
    this.connection.open();
  }

  /** Passes an event to the listener, unless the app has already left the room. */
  private readonly notify: CallRoomListener = (event, params) => {
    if (!this.isOver) this.listener(event, params);
  };

  /**
   * Whether the microphone picks up the role's voice, which the server would mistake for the user's
   * voice.
   */
  private isEchoing(): boolean {
    const isLoud = this.isOnLoudspeaker || !hasEarpiece;
    return !HAS_ECHO_CANCELLATION && isLoud && this.speech.isSpeaking;
  }

  private handleMessage(message: CallMessageFromServer): void {
    switch (message.type) {
      case 'entered':
        this.handleEntered();
        break;
      case 'refused':
        // If the user had already entered the room, the server has refused a reconnect, so leave
        // the room. Otherwise, entering the room has failed.
        if (this.hasEntered) this.leaveAndNotify('onExitRoom', { reason: message.code });
        else this.leaveAndNotify('onEnterRoom', { result: message.code });
        break;
      case 'closed':
        this.leaveAndNotify('onExitRoom', { reason: message.reason });
        break;
      case 'sign':
        // Ignore this heartbeat. Only `ReconnectingCallSocket` needs heartbeats, to detect a broken
        // connection.
        break;
      case 'memberEntered':
        if (this.memberIds.has(message.userId)) break;
        this.memberIds.add(message.userId);
        this.notify('onRemoteUserEnterRoom', { userId: message.userId });
        break;
      case 'memberLeft':
        this.memberIds.delete(message.userId);
        this.notify('onRemoteUserLeaveRoom', { userId: message.userId });
        break;
      case 'command':
        this.notify('onRecvCustomCmdMsg', { cmdID: message.cmdId, message: message.message });
        break;
      case 'play':
        this.speech.add(message.id, message.url);
        break;
      case 'hush':
        this.speech.clear();
        break;
      default:
        // If the compiler reports an error here, a message type has no case above.
        message satisfies never;
    }
  }

  /**
   * Handles the `entered` message, which the server sends after each connection. The first message
   * means that the user has entered the room. Each later message means that the app has
   * reconnected.
   */
  private handleEntered(): void {
    if (this.hasEntered) {
      this.notify('onConnectionRecovery', {});
      return;
    }
    this.hasEntered = true;
    // A result of 0 or less would be an error code, so report at least 1 ms.
    const durationMs = Math.max(1, Date.now() - this.startedAt);
    this.notify('onEnterRoom', { result: durationMs });
  }

  private handleConnectionLost(): void {
    if (this.hasEntered) {
      this.leaveAndNotify('onError', CONNECTION_ERROR);
    } else {
      this.leaveAndNotify('onEnterRoom', { result: SERVER_UNREACHABLE_CODE });
    }
  }

  /** Leaves the room and reports why. Does nothing if the user has already left. */
  private leaveAndNotify<Event extends CallRoomEvent>(
    event: Event,
    params: CallRoomEvents[Event],
  ): void {
    if (this.leave()) this.listener(event, params);
  }

  async startAudio(): Promise<void> {
    // Choose the loudspeaker or the earpiece before opening the microphone, because a later change
    // may silence an open microphone.
    await this.setLoudspeaker(this.isOnLoudspeaker);
    if (!this.isOver) await this.voice.open();
  }

  async setLoudspeaker(isOn: boolean): Promise<void> {
    await this.soundRoute.setLoudspeaker(isOn);
    // Change the field only after the switch has succeeded. It must say where the sound is really
    // played, because `isEchoing` depends on it.
    this.isOnLoudspeaker = isOn;
  }

  setMuted(isMuted: boolean): void {
    this.isMuted = isMuted;
  }

  /** Sets the volume of the role's voice, from 0 to 100. */
  setVolume(volume: number): void {
    this.output.setVolume(volume);
  }

  reportVolumes(intervalMs: number): void {
    if (!this.isOver) this.volumeReporter.start(intervalMs);
  }

  send(message: CallMessageFromApp): boolean {
    if (this.isOver) return false;
    this.connection.send(message);
    return true;
  }

  /**
   * Leaves the call, and closes the microphone, the sound and the connection. Returns false if the
   * app had already left the call, so that the caller reports the end only once.
   */
  leave(): boolean {
    if (this.isOver) return false;
    this.isOver = true;
    this.volumeReporter.stop();
    // Stop the sounds before closing the microphone. On iPhones, the audio session ends with the
    // microphone, and the sounds need this session.
    this.speech.clear();
    this.voice.close();
    this.output.close();
    this.connection.close();
    this.soundRoute.release();
    return true;
  }
}
