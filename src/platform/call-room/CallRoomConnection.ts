import { CallSound, type CallSoundSettings } from './CallSound';
import type { CallMessageFromApp, CallMessageFromServer } from './protocol';
import { ReconnectingCallSocket } from './ReconnectingCallSocket';
import type { CallRoomEvent, CallRoomEvents, CallRoomListener, CallRoomParams } from './types';
import { VolumeReporter } from './VolumeReporter';

/** Error codes for failures on this device. The server uses other codes. */
const SERVER_UNREACHABLE_CODE = -100;
const MICROPHONE_LOST_CODE = -101;

// `errMsg` is a translation key.
const MICROPHONE_ERROR = { errCode: MICROPHONE_LOST_CODE, errMsg: '麦克风停止工作，通话已结束' };
const CONNECTION_ERROR = { errCode: SERVER_UNREACHABLE_CODE, errMsg: '连接已断开，通话已结束' };

/**
 * A connection to the room of a call, which the constructor opens. After the connection has ended,
 * the listener gets no more events.
 */
export class CallRoomConnection {
  readonly sound: CallSound;
  private isOver = false;
  private hasEntered = false;
  private readonly startedAt = Date.now();
  /**
   * The ids of the other members. Remains correct after a reconnect, because the server then
   * repeats the messages that the app has missed.
   */
  private readonly memberIds = new Set<string>();
  private readonly connection: ReconnectingCallSocket;
  private readonly volumeReporter: VolumeReporter;

  constructor(
    url: string,
    params: CallRoomParams,
    soundSettings: CallSoundSettings,
    private readonly listener: CallRoomListener,
  ) {
    this.sound = new CallSound(soundSettings, {
      onVoice: (frame) => this.connection.send(frame),
      onPlayed: (id) => this.send({ type: 'played', id }),
      onMicrophoneLost: () => this.leaveAndNotify('onError', MICROPHONE_ERROR),
    });
    this.volumeReporter = new VolumeReporter(this.sound, this.memberIds, this.notify);
    this.connection = new ReconnectingCallSocket(url, params, {
      onMessage: (message) => this.handleMessage(message),
      onBroken: (since) => this.notify('onConnectionLost', { since }),
      onLost: () => this.handleConnectionLost(),
    });
    this.connection.open();
  }

  /** Passes an event to the listener, unless the app has already left the room. */
  private readonly notify: CallRoomListener = (event, params) => {
    if (!this.isOver) this.listener(event, params);
  };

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
        this.sound.addSentence(message.id, message.url);
        break;
      case 'hush':
        this.sound.clearSentences();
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
    this.sound.close();
    this.connection.close();
    return true;
  }
}
