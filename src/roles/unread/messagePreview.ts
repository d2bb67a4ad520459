import { i18n } from '@/core/i18n';
import {
  callHandlerForMessageKind,
  getMessageKindsWith,
  type Contact,
  type LocalMessage,
  type MessageKindHandlers,
  type ParsedMessageContent,
} from '@/model';
import { toPlainText } from '@/ui/rich-text/parseRichText';
import {
  generateGiftLastMessage,
  generateRedPacketLastMessage,
  generateStickerLastMessage,
  generateTransferLastMessage,
  getAnnouncementListPreview,
  getVoiceMessagePreview,
} from './actionPreviews';
import { getCallRecordLabel } from './callRecordLabel';
import { addSpaceBeforeNudgeSuffix } from './nudgeSuffix';

export interface MessagePreviewContext {
  currentUserId?: string;
  contact?: Pick<Contact, 'name'>;
}

const getRoleName = ({ contact }: MessagePreviewContext): string => contact?.name || i18n.t('对方');

const MESSAGE_KINDS_USER_CAN_RECALL = getMessageKindsWith('isRecallableByUser');
const MESSAGE_KINDS_ROLE_CAN_RECALL = getMessageKindsWith('isRecallableByRole');

/** Whether the message was recalled. Either its type or a flag from the server shows this. */
export const isRecalledMessage = (
  { role, isRecalled }: LocalMessage,
  { type }: ParsedMessageContent,
): boolean =>
  type === 'recalled_message' ||
  (!!isRecalled &&
    (role === 'user' ? MESSAGE_KINDS_USER_CAN_RECALL : MESSAGE_KINDS_ROLE_CAN_RECALL).has(type));

export const getRecallPreview = ({ role }: LocalMessage, context: MessagePreviewContext): string =>
  i18n.t('({{name}}撤回了一条消息，你没有看到被撤回的具体内容)', {
    name: role === 'user' ? i18n.t('你') : getRoleName(context),
  });

type MessagePreviewFormatters = MessageKindHandlers<
  string | undefined,
  [context: MessagePreviewContext]
>;

const returnNoPreview = () => undefined;

const USER_MESSAGE_PREVIEW_FORMATTERS: MessagePreviewFormatters = {
  text: ({ content }) => content ?? '',
  sticker: generateStickerLastMessage,
  user_image: () => i18n.t('发送了一张图片'),
  user_voice: getVoiceMessagePreview,
  transfer: (content, context) =>
    generateTransferLastMessage({ content, role: 'user', ...context }),
  red_packet: (content) => generateRedPacketLastMessage({ content, role: 'user' }),
  gift: (content) => generateGiftLastMessage({ content }),
  tap: ({ suffix }, context) =>
    i18n.t('我拍了拍"{{name}}"{{suffix}}', {
      name: getRoleName(context),
      suffix: addSpaceBeforeNudgeSuffix(suffix),
    }),
  call_record: (record) => getCallRecordLabel(record, i18n.t),
  voice_message: returnNoPreview,
  pat_user: returnNoPreview,
  recalled_message: returnNoPreview,
  group_hint: returnNoPreview,
};

/**
 * Returns the preview of a user's message. If the message's kind has no preview, returns the stored
 * content.
 */
export const getUserMessagePreview = (
  content: string,
  action: ParsedMessageContent,
  context: MessagePreviewContext,
): string => callHandlerForMessageKind(USER_MESSAGE_PREVIEW_FORMATTERS, action, context) ?? content;

const toStringOrUndefined = (value: unknown) => (typeof value === 'string' ? value : undefined);

const ROLE_MESSAGE_PREVIEW_FORMATTERS: MessagePreviewFormatters = {
  text(action) {
    // An announcement is stored as a text with an additional title. The cast is necessary because
    // the type of `action` lacks the title.
    const { title, content } = action as { title?: unknown; content?: unknown };
    return toPlainText(
      getAnnouncementListPreview(toStringOrUndefined(title), toStringOrUndefined(content)),
    );
  },
  voice_message: getVoiceMessagePreview,
  sticker: generateStickerLastMessage,
  transfer: (content, context) =>
    generateTransferLastMessage({ content, role: 'assistant', ...context }),
  red_packet: (content) => generateRedPacketLastMessage({ content, role: 'assistant' }),
  gift: (content) => generateGiftLastMessage({ content }),
  tap: ({ suffix }, context) =>
    i18n.t('{{name}}拍了拍我{{suffix}}', {
      name: `"${getRoleName(context)}"`,
      suffix: addSpaceBeforeNudgeSuffix(suffix),
    }),
  pat_user: returnNoPreview,
  user_image: returnNoPreview,
  user_voice: returnNoPreview,
  call_record: returnNoPreview,
  recalled_message: returnNoPreview,
  group_hint: returnNoPreview,
};

export const getRoleMessagePreview = (
  action: ParsedMessageContent,
  context: MessagePreviewContext,
): string => callHandlerForMessageKind(ROLE_MESSAGE_PREVIEW_FORMATTERS, action, context) ?? '';
