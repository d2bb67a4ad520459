import type { TFunction } from 'i18next';
import { getStringOrEmpty } from '@/core/app';
import { createId } from '@/platform/ids';

/** The command id of messages from the AI agent, which speaks for the role in a call. */
export const AI_STATE_CMD_ID = 1;
export const MESSAGE_TO_AI_CMD_ID = 2;

export const AiDialogueState = {
  Listening: 1,
  Thinking: 2,
  Speaking: 3,
  Interrupted: 4,
  Finished: 5,
} as const;
export type AiDialogueState = (typeof AiDialogueState)[keyof typeof AiDialogueState];

const AI_STATE_LABELS: Record<AiDialogueState, string> = {
  1: '正在听',
  2: '回复中',
  3: '说话中',
  4: '被打断',
  5: '已说完',
};

/**
 * Returns a text for the AI's current state, such as "listening". Without `t`, the text is not
 * translated.
 */
export function getAiStateLabel(state?: AiDialogueState, t?: TFunction): string | undefined {
  const label = state && AI_STATE_LABELS[state];
  return label && t ? t(label) : label;
}

export interface AiStateMessage {
  state: AiDialogueState;
  /** The id of a round, which is one question with its answer. */
  roundid: string;
  timestamp: number;
}

export interface AiSubtitleMessage {
  text: string;
  start_time: string;
  end_time: string;
  roundid: string;
  /** Whether the subtitle is complete. Until then, each message contains the whole text so far. */
  end: boolean;
  /** The speaker's id in the room. */
  sender: string;
}

const AI_STATE_MESSAGE_TYPE = 10001;
const AI_SUBTITLE_MESSAGE_TYPE = 10000;

type MessageFields = Record<string, unknown>;
const isObject = (value: unknown): value is MessageFields =>
  typeof value === 'object' && value !== null;

function parseMessageFromAiInCall(
  message: string,
  type: number,
): { sender: unknown; payload: MessageFields } | undefined {
  let content: unknown;
  try {
    content = JSON.parse(message);
  } catch {
    return undefined;
  }
  if (!isObject(content) || content.type !== type || !isObject(content.payload)) return undefined;
  return { sender: content.sender, payload: content.payload };
}

const isDialogueState = (value: unknown): value is AiDialogueState =>
  typeof value === 'number' && value in AI_STATE_LABELS;

/** Parses a message about the AI agent's state. Returns undefined for all other messages. */
export function parseAiStateMessage(message: string): AiStateMessage | undefined {
  const payload = parseMessageFromAiInCall(message, AI_STATE_MESSAGE_TYPE)?.payload;
  if (!payload || !isDialogueState(payload.state)) return undefined;
  const timestamp = typeof payload.timestamp === 'number' ? payload.timestamp : 0;
  return { state: payload.state, roundid: getStringOrEmpty(payload.roundid), timestamp };
}

/** Parses a message with a subtitle. Returns undefined for all other messages. */
export function parseAiSubtitleMessage(message: string): AiSubtitleMessage | undefined {
  const { payload, sender } = parseMessageFromAiInCall(message, AI_SUBTITLE_MESSAGE_TYPE) ?? {};
  if (typeof payload?.text !== 'string') return undefined;
  return {
    text: payload.text,
    start_time: getStringOrEmpty(payload.start_time),
    end_time: getStringOrEmpty(payload.end_time),
    roundid: getStringOrEmpty(payload.roundid),
    end: payload.end === true,
    sender: getStringOrEmpty(sender),
  };
}

export interface SenderAndReceiver {
  /** The user's id in the room. */
  sender: string;
  botId: string;
}

const createMessageToAi = (
  type: number,
  { sender, botId }: SenderAndReceiver,
  payload: object,
): string => JSON.stringify({ type, sender, receiver: [botId], payload });

/** Creates a command that sends a text to the AI agent on behalf of the user. */
export const createTextMessageToAi = (participantIds: SenderAndReceiver, message: string): string =>
  createMessageToAi(20000, participantIds, { id: createId(), message, timestamp: Date.now() });

/** Creates a command that makes the AI agent stop talking. */
export const createInterruptMessageToAi = (participantIds: SenderAndReceiver): string =>
  createMessageToAi(20001, participantIds, { id: createId(), timestamp: Date.now() });
