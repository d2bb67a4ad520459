import { toWords } from '@/core/app';
import { i18n } from '@/core/i18n';
import {
  applyKind,
  readContent,
  type ForEachKind,
  type LocalMessage,
  type QuotedMessage,
} from '@/model';
import { getSender } from '../chats';
import { storedObjectUrl, storedSoundUrl } from './storedObjectUrl';

const PREVIEW_LENGTH = 60;

/** Looks a sticker up in the catalogue. */
type FindSticker = (sticker: { id: string; name: string }) => { image?: string } | null | undefined;

export interface QuoteSource {
  chatId: string;
  message: LocalMessage;
  findSticker?: FindSticker;
}

/** What a quote shows of a message, beside who wrote it. */
type QuotedContent = Pick<QuotedMessage, 'previewText'> & Partial<QuotedMessage>;

/** The quote of a message, as the message that quotes it keeps it. */
export function buildQuotedMessage({ chatId, message, findSticker }: QuoteSource): QuotedMessage {
  const action = readContent(message.content);
  const isRecalled = message.isRecalled || action.type === 'recalled_message';
  const sender = getSender(chatId, message);
  return {
    id: message.id,
    role: message.role,
    type: action.type,
    senderName: sender?.name || (message.role === 'user' ? i18n.t('我') : i18n.t('对方')),
    senderId: sender?.serverId || sender?.id || '',
    ...(isRecalled
      ? { previewText: i18n.t('[已撤回]') }
      : (applyKind(QUOTES, action, message.content, findSticker) ?? other())),
  };
}

const other = (): QuotedContent => ({ previewText: i18n.t('[消息]') });

const QUOTES: ForEachKind<QuotedContent, [stored: string, findSticker?: FindSticker]> = {
  text: ({ content }, stored) => ({
    previewText: cut(typeof content === 'string' ? content : stored),
  }),
  sticker(action, _, findSticker) {
    const { id, image, url } = action as typeof action & { url?: string };
    const name = toWords(action.name);
    return {
      // The name is cut by itself, so that the sticker can be found by it again.
      previewText: name ? `${i18n.t('[表情]')} ${cut(name)}` : i18n.t('[表情]'),
      stickerId: id,
      imageUri: image || url || findSticker?.({ id, name })?.image,
    };
  },
  user_image: ({ completion, qiniuUrl, imageUri }) => ({
    previewText: label('[图片]', completion),
    imageUri: urlOf(qiniuUrl, storedObjectUrl) ?? (imageUri || undefined),
  }),
  user_voice: (action) =>
    describeVoice(urlOf(action.qiniuUrl, storedSoundUrl) ?? action.url, action, action.completion),
  voice_message: (action) =>
    describeVoice(action.url || urlOf(action.remoteUrl, storedSoundUrl), action, action.content),
  transfer: ({ note }) => ({ previewText: label('[转账]', note) }),
  red_packet: ({ redPacketName, blessing }) => ({
    previewText: cut(i18n.t('[红包]') + (toWords(redPacketName) || toWords(blessing))),
  }),
  gift: ({ name, productCode, giftId, giftAction }) => ({
    previewText: label('[礼物]', name),
    giftCode: productCode ?? giftId,
    giftAction: giftAction === 'open' ? 'open' : 'send',
  }),
  tap: other,
  pat_user: other,
  call_record: other,
  recalled_message: other,
  group_hint: other,
};

/** What was said shows once the voice can be played. */
function describeVoice(
  audioUri: string | undefined,
  { duration }: { duration?: number },
  said: string | undefined,
): QuotedContent {
  const isReady = Boolean(audioUri) && typeof duration === 'number';
  return {
    previewText: label('[语音]', isReady ? said : ''),
    audioUri: audioUri || undefined,
    duration: duration ?? undefined,
  };
}

const cut = (text: string): string => text.slice(0, PREVIEW_LENGTH);

const urlOf = (key: unknown, toUrl: (key: string) => string): string | undefined =>
  toWords(key) ? toUrl(toWords(key)) : undefined;

function label(kind: string, detail: unknown): string {
  const about = toWords(detail);
  return about ? cut(`${i18n.t(kind)} ${about}`) : i18n.t(kind);
}
