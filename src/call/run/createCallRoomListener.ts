import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import type { CallRoomEvent, CallRoomEvents, CallRoomListener } from '@/platform/call-room';
import { trtcService } from '../room';
import {
  AI_STATE_CMD_ID,
  aiConversationApi,
  parseAiStateMessage,
  parseAiSubtitleMessage,
  type AiConversationSession,
  type AiStateMessage,
  type AiSubtitleMessage,
} from '../session';
import type { Call } from './Call';
import type { CallSegment } from './CallSegment';
import { SILENCE_PROMPT, SilenceDetector } from './SilenceDetector';
import { addSubtitle } from './subtitles';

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
  const greet = createGreetFunction(aiSession.sessionId, greeting);

  function handleRoomEntered(): void {
    view.change({ phase: 'joined', statusText: i18n.t('通话中') });
    silenceDetector.start(segment.signal, {
      onSilence: () => void askForNewTopic(aiSession, call.inputs.botId),
      onUserInactive: () => view.change({ inactivityTimedOut: true }),
    });
  }

  function handleAgentState({ state, roundid }: AiStateMessage): void {
    logger.log('[TRTC] AI state', { state, roundid });
    silenceDetector.recordAgentState(state);
    view.change({ aiState: state });
  }

  function handleSubtitle(subtitle: AiSubtitleMessage): void {
    // When both sides are silent, the app asks the role for a new topic on the user's behalf. Do
    // not show this request as a subtitle.
    if (subtitle.text === SILENCE_PROMPT) return;
    view.change(addSubtitle(view.getState(), subtitle));
  }

  const handlers: RoomEventHandlers = {
    onEnterRoom({ result }) {
      // `result` is the time needed to enter the room, or an error code, which is 0 or negative.
      const hasEntered = result > 0;
      if (hasEntered) handleRoomEntered();
      else call.fail(i18n.t('进房失败'), i18n.t('连接失败'), { code: result });
    },
    onConnectionLost({ since }) {
      segment.markConnectionLost(since);
      // Do not use the current time, because the device's clock may have changed during the call.
      // Instead, add the duration of the call to the time at which the call was connected.
      const { connectedAt = Date.now() } = view.getState();
      view.change({ connectionLostAt: connectedAt + segment.getDurationMs() });
    },
    onConnectionRecovery() {
      segment.markConnectionRecovered();
      view.change({ connectionLostAt: undefined });
    },
    onRemoteUserEnterRoom({ userId }) {
      const isFirstEntry = segment.markConnected();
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
      // If the server has closed the room, the user usually has no call minutes left. The call
      // screen checks this before it offers a purchase.
      const wasClosedByServer = reason !== 0;
      call.handleRoomClosed({
        phase: 'ended',
        statusText: i18n.t('通话已结束'),
        quotaExhausted: wasClosedByServer,
      });
    },
    onRecvCustomCmdMsg({ cmdID, message }) {
      if (cmdID !== AI_STATE_CMD_ID) return;
      // The AI agent's state and the subtitles arrive with the same `cmdID`, so try both parsers.
      const stateMessage = parseAiStateMessage(message);
      if (stateMessage) {
        handleAgentState(stateMessage);
        return;
      }
      const subtitle = parseAiSubtitleMessage(message);
      if (subtitle) handleSubtitle(subtitle);
    },
    onUserVoiceVolume({ userVolumes }) {
      const ownVolume = userVolumes.find(({ userId }) => !userId || userId === aiSession.uid);
      silenceDetector.recordVolume(ownVolume?.volume ?? 0);
    },
    onError({ errCode, errMsg: errorTextKey }) {
      logger.error('[TRTC] listener onError', { errCode, errMsg: errorTextKey });
      call.fail(i18n.t(errorTextKey || '未知错误'), i18n.t('通话异常'), { code: errCode });
    },
  };
  return (event, params) => {
    if (!segment.signal.aborted) handlers[event](params);
  };
}

/**
 * Returns a function that makes the role greet the user, but only once, even if the role's AI agent
 * enters the call again. The function never rejects.
 */
function createGreetFunction(sessionId: string, greeting: string): () => Promise<void> {
  let hasGreeted = false;
  return async () => {
    if (hasGreeted || !sessionId) return;
    hasGreeted = true;
    try {
      await aiConversationApi.speak(sessionId, greeting);
    } catch (error) {
      // The greeting has failed, so try again when the AI agent enters the room again.
      hasGreeted = false;
      logger.error('[TRTC] speak on join failed', { sessionId }, error);
    }
  };
}

/** Makes the AI agent begin a new topic. Never rejects. */
async function askForNewTopic(
  { uid, taskId }: AiConversationSession,
  botId: string,
): Promise<void> {
  if (!uid || !taskId) return;
  try {
    await trtcService.sendTextToAI({ sender: uid, botId }, SILENCE_PROMPT);
  } catch (error) {
    logger.error('[TRTC-AI] silence prompt failed', error);
  }
}
