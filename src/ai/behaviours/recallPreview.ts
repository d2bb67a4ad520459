import type { RoleRecalledMessageAction, UserRecalledMessageAction } from '@/model';

type RecalledPayload = (RoleRecalledMessageAction | UserRecalledMessageAction)['originalPayload'];

const withLabel = (label: string, words?: string) => (words ? `${label} ${words}` : label);

/** A few words on what was taken back. */
export function formatRecalledPreview(payload: RecalledPayload): string {
  switch (payload.type) {
    case 'text':
      return payload.content || '（空消息）';
    case 'sticker':
      return withLabel('[表情]', payload.name);
    case 'user_image':
      return withLabel('[图片]', payload.completion);
    case 'user_voice':
      return withLabel('[语音]', payload.completion);
    case 'voice_message':
      return withLabel('[语音]', payload.content);
  }
}
