import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import type { CallRoomEvent, CallRoomEvents, CallRoomListener } from '@/platform/call-room';
import {
  AI_STATE_CMD_ID,
  aiConversationApi,
  parseAiStateMessage,
  parseAiSubtitleMessage,
  type AiConversationSession,
  type AiSubtitleMessage,
} from '../session';
import type { Call } from './Call';
import type { CallSegment } from './CallSegment';
import { SILENCE_PROMPT } from './SilenceDetector';
import type { CallState, SubtitleEntry } from './types';

type RoomEventHandlers = { [Event in CallRoomEvent]: (params: CallRoomEvents[Event]) => void };

/**
 * Returns a listener that updates the call's state on the events of its room. The listener ignores
 * events that arrive after the segment has ended.
 */
export function listenToRoom(
  call: Call,
  segment: CallSegment,
  { sessionId, uid }: AiConversationSession,
  greeting: string,
): CallRoomListener {
  const { view } = call;
  let hasGreeted = false;

  async function greet(): Promise<void> {
    if (hasGreeted || !sessionId) return;
    hasGreeted = true;
    try {
      await aiConversationApi.speak(sessionId, greeting);
    } catch (error) {
      // Allow another attempt, so that the role greets the user when the agent re-enters the room.
      hasGreeted = false;
      logger.error('[TRTC] speak on join failed', { sessionId }, error);
    }
  }

  const handlers: RoomEventHandlers = {
    onEnterRoom({ result }) {
      // `result` is the time needed to enter the room, or a negative error code.
      if (result > 0) view.change({ phase: 'joined', statusText: i18n.t('通话中') });
      else call.fail(i18n.t('进房失败'), i18n.t('连接失败'), result);
    },
    onConnectionLost({ since }) {
      segment.connectionLostAt = since;
      view.change({ connectionLostAt: since });
    },
    onConnectionRecovery() {
      segment.connectionLostAt = undefined;
      view.change({ connectionLostAt: undefined });
    },
    onRemoteUserEnterRoom({ userId }) {
      segment.connectedAt ??= Date.now();
      const { connectedAt } = segment;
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
      // If the reason is 0, this device has left the room. In all other cases, the server has
      // closed the room because no minutes are left.
      const quotaExhausted = reason !== 0;
      call.endSegmentWithState({
        phase: 'ended',
        statusText: i18n.t('通话已结束'),
        quotaExhausted,
      });
    },
    onRecvCustomCmdMsg({ cmdID, message }) {
      if (cmdID !== AI_STATE_CMD_ID) return;
      const stateMessage = parseAiStateMessage(message);
      if (stateMessage) {
        const { state, roundid } = stateMessage;
        logger.log('[TRTC] AI state', { state, roundid });
        segment.silenceDetector.recordAgentState(state);
        view.change({ aiState: state });
        return;
      }
      const subtitle = parseAiSubtitleMessage(message);
      if (!subtitle || subtitle.text === SILENCE_PROMPT) return;
      view.change(addSubtitle(view.getState(), subtitle));
    },
    onUserVoiceVolume({ userVolumes }) {
      const ownVolume = userVolumes.find(({ userId }) => !userId || userId === uid);
      segment.silenceDetector.recordVolume(ownVolume?.volume ?? 0);
    },
    onError({ errCode, errMsg }) {
      logger.error('[TRTC] listener onError', { errCode, errMsg });
      call.fail(i18n.t(errMsg || '未知错误'), i18n.t('通话异常'), errCode);
    },
  };
  return (event, params) => {
    if (!segment.signal.aborted) handlers[event](params);
  };
}

const MAX_SHOWN_SUBTITLES = 2;

type SubtitleState = Pick<CallState, 'subtitles' | 'transcript'>;

/** Adds a text to the subtitles. If the text is complete, also adds it to the transcript. */
function addSubtitle(
  { subtitles, transcript }: SubtitleState,
  { roundid, sender, text, end }: AiSubtitleMessage,
): SubtitleState {
  const entry = { roundid, sender, text, end };
  return {
    subtitles: addOrReplaceSubtitle(subtitles, entry).slice(-MAX_SHOWN_SUBTITLES),
    transcript: end ? addOrReplaceSubtitle(transcript, entry) : transcript,
  };
}

/**
 * The agent sends each subtitle several times while its text grows. So replace the entry with the
 * same speaker and round.
 */
function addOrReplaceSubtitle(entries: SubtitleEntry[], entry: SubtitleEntry): SubtitleEntry[] {
  const isSame = ({ roundid, sender }: SubtitleEntry) =>
    roundid === entry.roundid && sender === entry.sender;
  if (!entries.some(isSame)) return [...entries, entry];
  return entries.map((other) => (isSame(other) ? entry : other));
}
