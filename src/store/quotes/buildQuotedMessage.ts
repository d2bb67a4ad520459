import { i18n } from '@/core/i18n';
import { readContent, type LocalMessage, type QuotedMessage, type StoredAction } from '@/model';
import { storedObjectUrl } from './storedObjectUrl';

const PREVIEW_LENGTH = 60;

/** Looks a sticker up in the catalogue. */
type FindSticker = (sticker: { id: string; name: string }) => { image?: string } | null | undefined;

export interface QuoteSource {
  message: LocalMessage;
  profileName?: string;
  contactName?: string;
  profileId?: string;
  contactId?: string;
  findSticker?: FindSticker;
}

/** What a quote shows of a message, beside who wrote it. */
type QuotedContent = Pick<QuotedMessage, 'previewText'> & Partial<QuotedMessage>;

/** The quote of a message, as the message that quotes it keeps it. */
export function buildQuotedMessage({ message, findSticker, ...names }: QuoteSource): QuotedMessage {
  const action = readContent(message.content);
  const isRecalled = message.isRecalled || action.type === 'recalled_message';
  return {
    id: message.id,
    role: message.role,
    type: action.type,
    ...getSender(message, names),
    ...(isRecalled
      ? { previewText: i18n.t('[已撤回]') }
      : describe(action, message.content, findSticker)),
  };
}

const getSender = (
  { role }: LocalMessage,
  { profileName, profileId, contactName, contactId }: Omit<QuoteSource, 'message' | 'findSticker'>,
): Pick<QuotedMessage, 'senderName' | 'senderId'> =>
  role === 'user'
    ? { senderName: profileName || i18n.t('我'), senderId: profileId || '' }
    : { senderName: contactName || i18n.t('对方'), senderId: contactId || '' };

function describe(
  action: StoredAction,
  stored: string,
  findSticker: FindSticker | undefined,
): QuotedContent {
  switch (action.type) {
    case 'text':
      return { previewText: cut(typeof action.content === 'string' ? action.content : stored) };
    case 'sticker': {
      const { id, image, url } = action as typeof action & { url?: string };
      const name = words(action.name);
      return {
        // The name is cut by itself, so that the sticker can be found by it again.
        previewText: name ? `${i18n.t('[表情]')} ${cut(name)}` : i18n.t('[表情]'),
        stickerId: id,
        imageUri: image || url || findSticker?.({ id, name })?.image,
      };
    }
    case 'user_image':
      return {
        previewText: label('[图片]', action.completion),
        imageUri: urlOf(action.qiniuUrl) ?? (action.imageUri || undefined),
      };
    case 'user_voice':
      return describeVoice(urlOf(action.qiniuUrl) ?? action.url, action, action.completion);
    case 'voice_message':
      return describeVoice(action.url || urlOf(action.remoteUrl), action, action.content);
    case 'transfer':
      return { previewText: label('[转账]', action.note) };
    case 'red_packet': {
      const about = words(action.redPacketName) || words(action.blessing);
      return { previewText: cut(i18n.t('[红包]') + about) };
    }
    case 'gift':
      return {
        previewText: label('[礼物]', action.name),
        giftCode: action.productCode ?? action.giftId,
        giftAction: action.giftAction === 'open' ? 'open' : 'send',
      };
    default:
      return { previewText: i18n.t('[消息]') };
  }
}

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

/** Stored contents are not checked, and a quote must not fail over one. */
const words = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

const urlOf = (key: unknown): string | undefined =>
  words(key) ? storedObjectUrl(words(key)) : undefined;

function label(kind: string, detail: unknown): string {
  const about = words(detail);
  return about ? cut(`${i18n.t(kind)} ${about}`) : i18n.t(kind);
}
