import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import type { CallRoomEvent, CallRoomEvents, CallRoomListener } from '@/platform/call-room';
import { trtcService } from '../room';
import { AI_STATE_CMD_ID, type AiConversationSession } from '../session';
import { askForNewTopic, createGreetFunction } from './agentSpeech';
import type { Call } from './Call';
import type { CallSegment } from './CallSegment';
import { createAgentMessageHandler } from './createAgentMessageHandler';
import { SilenceDetector } from './SilenceDetector';

type RoomEventHandlers = { [Event in CallRoomEvent]: (params: CallRoomEvents[Event]) => void };

/**
 * Returns a listener for the events of the call's room. The listener ignores all events after
 * `segment` (the part of the call between two pauses) has ended.
 */
export function createCallRoomListener(
  call: Call,
  segment: CallSegment,
  aiSession: AiConversationSession,
  greeting: string,
): CallRoomListener {
  const { view } = call;
  const silenceDetector = new SilenceDetector();
  const handleAgentMessage = createAgentMessageHandler(call, silenceDetector);
  const greet = createGreetFunction(aiSession, greeting);

  const handlers: RoomEventHandlers = {
    onEnterRoom({ result }) {
      // `result` is the time needed to enter the room, or an error code, which is 0 or negative.
      if (result <= 0) {
        const errorText = i18n.t('进房失败');
        call.fail({ errorText, statusText: i18n.t('连接失败'), code: result });
        return;
      }
      view.change({ phase: 'joined', statusText: i18n.t('通话中') });
      silenceDetector.start(segment.signal, {
        onSilence: () => void askForNewTopic(aiSession, call.inputs.botId),
        onUserInactive: () => view.change({ inactivityTimedOut: true }),
      });
    },
    onConnectionLost({ since }) {
      segment.stopwatch.markConnectionLost(since);
      // Do not use the current time, because the device's clock may have changed during the call.
      // Instead, add the duration of the call to the time at which the call was connected.
      const { connectedAt = Date.now() } = view.getState();
      view.change({ connectionLostAt: connectedAt + segment.stopwatch.getDurationMs() });
    },
    onConnectionRecovery() {
      segment.stopwatch.markConnectionRecovered();
      view.change({ connectionLostAt: undefined });
    },
    onRemoteUserEnterRoom({ userId }) {
      const isFirstEntry = segment.stopwatch.start();
      if (isFirstEntry) view.change({ connectedAt: Date.now() });
      view.change({ remoteUserId: userId, statusText: i18n.t('对方已加入') });
      // The sound output may have changed, so select the speaker or earpiece again.
      trtcService
        .setSpeakerEnabled(view.getState().isSpeakerOn)
        .catch((error) => logger.error('[TRTC] reapplySpeaker failed', error));
      void greet();
    },
    onRemoteUserLeaveRoom() {
      view.change({ remoteUserId: undefined, statusText: i18n.t('对方已离开') });
    },
    onExitRoom({ reason }) {
      // The server usually closes the room because no call minutes are left, so set
      // `quotaExhausted`. The call screen checks the balance before it offers a purchase.
      const wasClosedByServer = reason !== 0;
      call.handleRoomClosed({
        phase: 'ended',
        statusText: i18n.t('通话已结束'),
        quotaExhausted: wasClosedByServer,
      });
    },
    onRecvCustomCmdMsg({ cmdID, message }) {
      if (cmdID === AI_STATE_CMD_ID) handleAgentMessage(message);
    },
    onUserVoiceVolume({ userVolumes }) {
      const ownVolume = userVolumes.find(({ userId }) => !userId || userId === aiSession.uid);
      silenceDetector.recordVolume(ownVolume?.volume ?? 0);
    },
    onError({ errCode, errMsg }) {
      logger.error('[TRTC] listener onError', { errCode, errMsg });
      const errorText = i18n.t(errMsg || '未知错误');
      call.fail({ errorText, statusText: i18n.t('通话异常'), code: errCode });
    },
  };
  return (event, params) => {
    if (!segment.signal.aborted) handlers[event](params);
  };
}
