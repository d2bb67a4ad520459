import { getAiAudioDuration } from '@/ai/jobs/audioJobs';
import { formatTime } from '@/core/i18n/formatTime';
import { giftCodeToNameAtom, store } from '@/core/state';
import { QINIU_MEDIA_URLS } from '@/core/uploads';
import { GIFT_CODE_TO_TYPE } from '@/ui/gifts';
import { GiftCabinetVoiceStatus, type GiftCabinetEntry, type GiftCabinetRecord } from './records';

/** Object storage knows a sound by its key, which is the end of its address. */
const toStorageKey = (url: string): string =>
  url.startsWith(QINIU_MEDIA_URLS) ? url.slice(QINIU_MEDIA_URLS.length) : url.replace(/^\/+/, '');

async function estimateDuration(url: string): Promise<number | undefined> {
  try {
    return (await getAiAudioDuration(toStorageKey(url))).duration;
  } catch {
    // The sound can be played without it.
    return undefined;
  }
}

export async function toGiftCabinetRecord(entry: GiftCabinetEntry): Promise<GiftCabinetRecord> {
  const { id, giftedAt, productCode, heartVoiceText, voiceStatus, heartVoiceAudio } = entry;
  const isReady = voiceStatus === GiftCabinetVoiceStatus.Ready;
  const { audioUrl: url, audioDuration } = (isReady && heartVoiceAudio) || {};
  return {
    id,
    giftedAt,
    productCode,
    heartVoiceText,
    date: formatTime(new Date(giftedAt), 'YYYY-MM-DD'),
    giftId: GIFT_CODE_TO_TYPE[productCode] ?? productCode,
    giftName: store.get(giftCodeToNameAtom)[productCode] ?? '',
    ...(url && {
      heartVoiceAudioUrl: url,
      heartVoiceAudioDuration:
        typeof audioDuration === 'number' ? audioDuration : await estimateDuration(url),
    }),
  };
}
