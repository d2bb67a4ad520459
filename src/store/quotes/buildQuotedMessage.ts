import { getTrimmedStringOrEmpty } from '@/core/app';
import { i18n } from '@/core/i18n';
import {
  callHandlerForMessageKind,
  parseMessageContent,
  type LocalMessage,
  type MessageKindHandlers,
  type QuotedMessage,
} from '@/model';
import { getMessageSender } from '../chats';
import { getStoredFileUrl, getStoredSoundUrl } from './getStoredFileUrl';

const MAX_QUOTE_PREVIEW_LENGTH = 60;

type StickerFinder = (sticker: {
  id: string;
  name: string;
}) => { image?: string } | null | undefined;

export interface QuotedMessageInput {
  chatId: string;
  message: LocalMessage;
  findSticker?: StickerFinder;
}

type TypeSpecificQuoteFields = Pick<QuotedMessage, 'previewText'> & Partial<QuotedMessage>;

/**
 * Builds a quote of `message`, with its sender and a preview. The quote is stored in the content of
 * the new message that refers to `message`.
 */
export function buildQuotedMessage({
  chatId,
  message,
  findSticker,
}: QuotedMessageInput): QuotedMessage {
  const action = parseMessageContent(message.content);
  const isRecalled = message.isRecalled || action.type === 'recalled_message';
  const sender = getMessageSender(chatId, message);
  return {
    id: message.id,
    role: message.role,
    type: action.type,
    senderName: sender?.name || (message.role === 'user' ? i18n.t('我') : i18n.t('对方')),
    senderId: sender?.serverId || sender?.id || '',
    ...(isRecalled
      ? { previewText: i18n.t('[已撤回]') }
      : (callHandlerForMessageKind(QUOTE_BUILDERS, action, message.content, findSticker) ??
        buildDefaultQuote())),
  };
}

const buildDefaultQuote = (): TypeSpecificQuoteFields => ({ previewText: i18n.t('[消息]') });

const QUOTE_BUILDERS: MessageKindHandlers<
  TypeSpecificQuoteFields,
  [stored: string, findSticker?: StickerFinder]
> = {
  text: ({ content }, stored) => ({
    previewText: shortenPreview(typeof content === 'string' ? content : stored),
  }),
  sticker(action, _, findSticker) {
    const { id, image, url } = action as typeof action & { url?: string };
    const name = getTrimmedStringOrEmpty(action.name);
    return {
      // Shorten only the name, so that the label before it does not use up the allowed length.
      previewText: name ? `${i18n.t('[表情]')} ${shortenPreview(name)}` : i18n.t('[表情]'),
      stickerId: id,
      imageUri: image || url || findSticker?.({ id, name })?.image,
    };
  },
  user_image: ({ completion, qiniuUrl, imageUri }) => ({
    previewText: buildLabelledPreview('[图片]', completion),
    imageUri: toUrlIfPresent(qiniuUrl, getStoredFileUrl) ?? (imageUri || undefined),
  }),
  user_voice: (action) =>
    buildVoiceQuote(
      toUrlIfPresent(action.qiniuUrl, getStoredSoundUrl) ?? action.url,
      action,
      action.completion,
    ),
  voice_message: (action) =>
    buildVoiceQuote(
      action.url || toUrlIfPresent(action.remoteUrl, getStoredSoundUrl),
      action,
      action.content,
    ),
  transfer: ({ note }) => ({ previewText: buildLabelledPreview('[转账]', note) }),
  red_packet: ({ redPacketName, blessing }) => ({
    previewText: shortenPreview(
      i18n.t('[红包]') +
        (getTrimmedStringOrEmpty(redPacketName) || getTrimmedStringOrEmpty(blessing)),
    ),
  }),
  gift: ({ name, productCode, giftId, giftAction }) => ({
    previewText: buildLabelledPreview('[礼物]', name),
    giftCode: productCode ?? giftId,
    giftAction: giftAction === 'open' ? 'open' : 'send',
  }),
  tap: buildDefaultQuote,
  pat_user: buildDefaultQuote,
  call_record: buildDefaultQuote,
  recalled_message: buildDefaultQuote,
  group_hint: buildDefaultQuote,
};

/**
 * Builds the quote of a voice message. The preview contains the spoken text (`said`). If the audio
 * or its duration is still missing, the preview is only "[语音]" ("voice").
 */
function buildVoiceQuote(
  audioUri: string | undefined,
  { duration }: { duration?: number },
  said: string | undefined,
): TypeSpecificQuoteFields {
  const isReady = Boolean(audioUri) && typeof duration === 'number';
  return {
    previewText: buildLabelledPreview('[语音]', isReady ? said : ''),
    audioUri: audioUri || undefined,
    duration: duration ?? undefined,
  };
}

const shortenPreview = (text: string): string => text.slice(0, MAX_QUOTE_PREVIEW_LENGTH);

const toUrlIfPresent = (key: unknown, toUrl: (key: string) => string): string | undefined =>
  getTrimmedStringOrEmpty(key) ? toUrl(getTrimmedStringOrEmpty(key)) : undefined;

function buildLabelledPreview(kind: string, detail: unknown): string {
  const about = getTrimmedStringOrEmpty(detail);
  return about ? shortenPreview(`${i18n.t(kind)} ${about}`) : i18n.t(kind);
}
