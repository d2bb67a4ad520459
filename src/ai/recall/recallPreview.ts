import type { MessageRecalledByRole, MessageRecalledByUser } from '@/model';

type RecalledMessageContent = (MessageRecalledByRole | MessageRecalledByUser)['originalPayload'];

const EMPTY_MESSAGE_TEXT = '（空消息）';

const prependLabel = (label: string, text?: string) => (text ? `${label} ${text}` : label);

/** Describes a recalled message in a few words. */
export function formatRecallablePayloadPreview(
  payload: RecalledMessageContent | undefined,
): string {
  switch (payload?.type) {
    case 'text':
      return payload.content || EMPTY_MESSAGE_TEXT;
    case 'sticker':
      return prependLabel('[表情]', payload.name);
    case 'user_image':
      return prependLabel('[图片]', payload.completion);
    case 'user_voice':
      return prependLabel('[语音]', payload.completion);
    case 'voice_message':
      return prependLabel('[语音]', payload.content);
    default:
      // Stored content is not validated, so the type may be unknown.
      return EMPTY_MESSAGE_TEXT;
  }
}
