import type { RoleRecalledMessageAction, UserRecalledMessageAction } from '@/model';

type RecalledPayload = (RoleRecalledMessageAction | UserRecalledMessageAction)['originalPayload'];

const NOTHING = '（空消息）';

const withLabel = (label: string, words?: string) => (words ? `${label} ${words}` : label);

/** A few words on what was taken back. */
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
      // Stored contents are not checked.
      return NOTHING;
  }
}
