import { i18n } from '@/core/i18n';
import type { Contact, LocalMessage, StoredAction } from '@/model';
import {
  generateGiftLastMessage,
  generateRedPacketLastMessage,
  generateStickerLastMessage,
  generateTransferLastMessage,
  generateVoiceLastMessage,
  getAnnouncementListPreview,
} from './actionPreviews';
import { getCallRecordLabel } from './callRecordLabel';

export interface PreviewContext {
  currentUserId?: string;
  contact?: Pick<Contact, 'name'>;
}

const nameOf = ({ contact }: PreviewContext): string => contact?.name || i18n.t('对方');

const RECALLABLE = new Set<StoredAction['type']>([
  'text',
  'sticker',
  'user_image',
  'user_voice',
  'voice_message',
]);

/** Its content says so, or the server does. */
export const isTakenBack = ({ isRecalled }: LocalMessage, { type }: StoredAction): boolean =>
  type === 'recalled_message' || (!!isRecalled && RECALLABLE.has(type));

export const previewRecall = ({ role }: LocalMessage, context: PreviewContext): string =>
  i18n.t('({{name}}撤回了一条消息，你没有看到被撤回的具体内容)', {
    name: role === 'user' ? i18n.t('你') : nameOf(context),
  });

/** Whatever is unknown shows as it is stored. */
export function previewUserMessage(
  content: string,
  action: StoredAction,
  context: PreviewContext,
): string {
  const role = 'user';
  switch (action.type) {
    case 'call_record':
      return getCallRecordLabel(action, i18n.t);
    case 'transfer':
      return generateTransferLastMessage({ content: action, role, ...context });
    case 'tap':
      return i18n.t('我拍了拍"{{name}}"{{suffix}}', {
        name: nameOf(context),
        suffix: action.suffix ?? '',
      });
    case 'sticker':
      return generateStickerLastMessage(action);
    case 'user_image':
      return i18n.t('发送了一张图片');
    case 'user_voice':
      return generateVoiceLastMessage(action);
    case 'text':
      return action.content ?? '';
    case 'red_packet':
      return generateRedPacketLastMessage({ content: action, role });
    case 'gift':
      return generateGiftLastMessage({ content: action });
    default:
      return content;
  }
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** Whatever is unknown has no preview. */
export function previewRoleMessage(action: StoredAction, context: PreviewContext): string {
  const role = 'assistant';
  switch (action.type) {
    case 'transfer':
      return generateTransferLastMessage({ content: action, role, ...context });
    case 'tap':
      return i18n.t('{{name}}拍了拍我{{suffix}}', {
        name: `"${nameOf(context)}"`,
        suffix: action.suffix ?? '',
      });
    case 'sticker':
      return generateStickerLastMessage(action);
    case 'text': {
      const { title, content } = action as { title?: unknown; content?: unknown };
      return getAnnouncementListPreview(textOf(title), textOf(content));
    }
    case 'voice_message':
      return generateVoiceLastMessage(action);
    case 'red_packet':
      return generateRedPacketLastMessage({ content: action, role });
    case 'gift':
      return generateGiftLastMessage({ content: action });
    default:
      return '';
  }
}
