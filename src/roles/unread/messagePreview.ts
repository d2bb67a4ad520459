import { i18n } from '@/core/i18n';
import {
  applyKind,
  kindsThat,
  type Contact,
  type ForEachKind,
  type LocalMessage,
  type StoredAction,
} from '@/model';
import { toPlainText } from '@/ui/rich-text/parseRichText';
import {
  generateGiftLastMessage,
  generateRedPacketLastMessage,
  generateStickerLastMessage,
  generateTransferLastMessage,
  generateVoiceLastMessage,
  getAnnouncementListPreview,
} from './actionPreviews';
import { getCallRecordLabel } from './callRecordLabel';
import { formatTapSuffix } from './tapSuffix';

export interface PreviewContext {
  currentUserId?: string;
  contact?: Pick<Contact, 'name'>;
}

const nameOf = ({ contact }: PreviewContext): string => contact?.name || i18n.t('对方');

const OF_USER = kindsThat('isRecallableByUser');
const OF_ROLE = kindsThat('isRecallableByRole');

/** Its content says so, or the server does. */
export const isTakenBack = ({ role, isRecalled }: LocalMessage, { type }: StoredAction): boolean =>
  type === 'recalled_message' || (!!isRecalled && (role === 'user' ? OF_USER : OF_ROLE).has(type));

export const previewRecall = ({ role }: LocalMessage, context: PreviewContext): string =>
  i18n.t('({{name}}撤回了一条消息，你没有看到被撤回的具体内容)', {
    name: role === 'user' ? i18n.t('你') : nameOf(context),
  });

type Previews = ForEachKind<string | undefined, [context: PreviewContext]>;

const none = () => undefined;

const USER_PREVIEWS: Previews = {
  text: ({ content }) => content ?? '',
  sticker: generateStickerLastMessage,
  user_image: () => i18n.t('发送了一张图片'),
  user_voice: generateVoiceLastMessage,
  transfer: (content, context) =>
    generateTransferLastMessage({ content, role: 'user', ...context }),
  red_packet: (content) => generateRedPacketLastMessage({ content, role: 'user' }),
  gift: (content) => generateGiftLastMessage({ content }),
  tap: ({ suffix }, context) =>
    i18n.t('我拍了拍"{{name}}"{{suffix}}', {
      name: nameOf(context),
      suffix: formatTapSuffix(suffix),
    }),
  call_record: (record) => getCallRecordLabel(record, i18n.t),
  voice_message: none,
  pat_user: none,
  recalled_message: none,
  group_hint: none,
};

/** Whatever has no preview shows as it is stored. */
export const previewUserMessage = (
  content: string,
  action: StoredAction,
  context: PreviewContext,
): string => applyKind(USER_PREVIEWS, action, context) ?? content;

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

const ROLE_PREVIEWS: Previews = {
  text(action) {
    const { title, content } = action as { title?: unknown; content?: unknown };
    return toPlainText(getAnnouncementListPreview(textOf(title), textOf(content)));
  },
  voice_message: generateVoiceLastMessage,
  sticker: generateStickerLastMessage,
  transfer: (content, context) =>
    generateTransferLastMessage({ content, role: 'assistant', ...context }),
  red_packet: (content) => generateRedPacketLastMessage({ content, role: 'assistant' }),
  gift: (content) => generateGiftLastMessage({ content }),
  tap: ({ suffix }, context) =>
    i18n.t('{{name}}拍了拍我{{suffix}}', {
      name: `"${nameOf(context)}"`,
      suffix: formatTapSuffix(suffix),
    }),
  pat_user: none,
  user_image: none,
  user_voice: none,
  call_record: none,
  recalled_message: none,
  group_hint: none,
};

export const previewRoleMessage = (action: StoredAction, context: PreviewContext): string =>
  applyKind(ROLE_PREVIEWS, action, context) ?? '';
