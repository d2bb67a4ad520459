import { getAiAudioDuration } from '@/ai/jobs/audioJobs';
import { formatTime } from '@/core/i18n/formatTime';
import { giftCodeToNameAtom, store } from '@/core/state';
import { QINIU_MEDIA_URLS } from '@/core/uploads';
import { GIFT_CODE_TO_TYPE } from '@/ui/gifts';
import { GiftCabinetVoiceStatus, type GiftCabinetEntry, type GiftCabinetRecord } from './records';

/**
 * Returns the key of a recording in the file storage. The key is the recording's URL without the
 * address of the storage.
 */
const getStorageKey = (url: string): string =>
  url.startsWith(QINIU_MEDIA_URLS) ? url.slice(QINIU_MEDIA_URLS.length) : url.replace(/^\/+/, '');

async function fetchRecordingDuration(url: string): Promise<number | undefined> {
  try {
    return (await getAiAudioDuration(getStorageKey(url))).duration;
  } catch {
    // Ignore the error, because the recording can be played without its duration.
    return undefined;
  }
}

/**
 * Returns the URL and the duration of the recording in which the role thanks the user. Returns
 * undefined until the recording is ready.
 */
async function getVoiceRecording({
  voiceStatus,
  heartVoiceAudio,
}: GiftCabinetEntry): Promise<
  Pick<GiftCabinetRecord, 'heartVoiceAudioUrl' | 'heartVoiceAudioDuration'>
> {
  if (voiceStatus !== GiftCabinetVoiceStatus.Ready || !heartVoiceAudio?.audioUrl) return {};
  const { audioUrl, audioDuration } = heartVoiceAudio;
  const duration =
    typeof audioDuration === 'number' ? audioDuration : await fetchRecordingDuration(audioUrl);
  return { heartVoiceAudioUrl: audioUrl, heartVoiceAudioDuration: duration };
}

/**
 * Converts a gift from the server's format into the format that the cabinet shows. If the duration
 * of the role's recording is missing, fetches the duration first. Never rejects.
 */
export async function toGiftCabinetRecord(entry: GiftCabinetEntry): Promise<GiftCabinetRecord> {
  const { id, giftedAt, productCode, heartVoiceText } = entry;
  return {
    id,
    giftedAt,
    productCode,
    heartVoiceText,
    date: formatTime(new Date(giftedAt), 'YYYY-MM-DD'),
    giftId: GIFT_CODE_TO_TYPE[productCode] ?? productCode,
    giftName: store.get(giftCodeToNameAtom)[productCode] ?? '',
    ...(await getVoiceRecording(entry)),
  };
}
