import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import type { RoomEvent, RoomEvents, RoomListener } from '@/platform/call-room';
import {
  AI_STATE_CMD_ID,
  aiConversationApi,
  parseAiStateMessage,
  parseAiSubtitleMessage,
  type AiConversationSession,
} from '../session';
import { addSubtitle } from './addSubtitle';
import type { Call } from './Call';
import type { CallPart } from './CallPart';
import { SILENCE_PROMPT } from './Silence';

type Reactions = { [Event in RoomEvent]: (params: RoomEvents[Event]) => void };

/** What follows from the events of a room, as long as this part of the call lasts. */
export function listenToRoom(
  call: Call,
  part: CallPart,
  { sessionId, uid }: AiConversationSession,
  openingLine: string,
): RoomListener {
  const { view } = call;
  let hasGreeted = false;

  async function greet(): Promise<void> {
    if (hasGreeted || !sessionId) return;
    hasGreeted = true;
    try {
      await aiConversationApi.speak(sessionId, openingLine);
    } catch (error) {
      // It is said when the agent comes again.
      hasGreeted = false;
      logger.error('[TRTC] speak on join failed', { sessionId }, error);
    }
  }

  const reactions: Reactions = {
    onEnterRoom({ result }) {
      if (result > 0) view.change({ phase: 'joined', statusText: i18n.t('通话中') });
      else call.fail(i18n.t('进房失败'), i18n.t('连接失败'), result);
    },
    onConnectionLost({ since }) {
      part.brokenSince = since;
      view.change({ brokenSince: since });
    },
    onConnectionRecovery() {
      part.brokenSince = 0;
      view.change({ brokenSince: 0 });
    },
    onRemoteUserEnterRoom({ userId }) {
      part.connectedAt ||= Date.now();
      const { connectedAt } = part;
      view.change({ remoteUserId: userId, connectedAt, statusText: i18n.t('对方已加入') });
      call.audio
        .reapplySpeaker()
        .catch((error) => logger.error('[TRTC] reapplySpeaker failed', error));
      void greet();
    },
    onRemoteUserLeaveRoom() {
      view.change({ remoteUserId: undefined, statusText: i18n.t('对方已离开') });
    },
    onExitRoom({ reason }) {
      const quotaExhausted = reason !== 0;
      call.breakOff({ phase: 'ended', statusText: i18n.t('通话已结束'), quotaExhausted });
    },
    onRecvCustomCmdMsg({ cmdID, message }) {
      if (cmdID !== AI_STATE_CMD_ID) return;
      const report = parseAiStateMessage(message);
      if (report) {
        const { state, roundid } = report;
        logger.log('[TRTC] AI state', { state, roundid });
        part.silence.noteAgent(state);
        view.change({ aiState: state });
        return;
      }
      const subtitle = parseAiSubtitleMessage(message);
      if (!subtitle || subtitle.text === SILENCE_PROMPT) return;
      view.change(addSubtitle(view.getState(), subtitle));
    },
    onUserVoiceVolume({ userVolumes }) {
      const own = userVolumes.find(({ userId }) => !userId || userId === uid);
      part.silence.noteVolume(own?.volume ?? 0);
    },
    onError({ errCode, errMsg }) {
      logger.error('[TRTC] listener onError', { errCode, errMsg });
      call.fail(i18n.t(errMsg || '未知错误'), i18n.t('通话异常'), errCode);
    },
  };
  return (event, params) => {
    if (!part.signal.aborted) reactions[event](params);
  };
}
