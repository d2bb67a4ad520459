import type { RoleRecalledMessageAction, UserRecalledMessageAction } from '@/model';

type RecalledPayload = (RoleRecalledMessageAction | UserRecalledMessageAction)['originalPayload'];

const NOTHING = '（空消息）';

const withLabel = (label: string, text?: string) => (text ? `${label} ${text}` : label);

/** Describes the content of a recalled message in a few text. */
export function formatRecallablePayloadPreview(payload: RecalledPayload | undefined): string {
  switch (payload?.type) {
    case 'text':
      return payload.content || NOTHING;
    case 'sticker':
      return withLabel('[表情]', payload.name);
    case 'user_image':
      return withLabel('[图片]', payload.completion);
    case 'user_voice':
      return withLabel('[语音]', payload.completion);
    case 'voice_message':
      return withLabel('[语音]', payload.content);
    default:
      // Stored content is not validated, so the type may be unknown.
      return NOTHING;
  }
}
