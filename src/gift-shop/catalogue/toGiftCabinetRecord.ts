import { getAiAudioDuration } from '@/ai/jobs/audioJobs';
import { formatTime } from '@/core/i18n/formatTime';
import { atomStore, giftCodeToNameAtom } from '@/core/state';
import { getSoundKey } from '@/core/uploads';
import { GIFT_CODE_TO_TYPE } from '@/ui/gifts';
import { GiftCabinetVoiceStatus, type GiftCabinetEntry, type GiftCabinetRecord } from './records';

/**
 * Fetches the duration of a recording, in seconds. Resolves to undefined if the request fails,
 * because the recording can be played without its duration.
 */
async function fetchRecordingDuration(url: string): Promise<number | undefined> {
  try {
    return (await getAiAudioDuration(getSoundKey(url))).duration;
  } catch {
    return undefined;
  }
}

/**
 * Converts a gift from the server's format into the format that the cabinet shows. If the duration
 * of the role's recording is missing, fetches the duration first. Never rejects.
 */
export async function toGiftCabinetRecord(entry: GiftCabinetEntry): Promise<GiftCabinetRecord> {
  const { id, giftedAt, productCode, heartVoiceText, voiceStatus, heartVoiceAudio } = entry;
  const record: GiftCabinetRecord = {
    id,
    giftedAt,
    productCode,
    heartVoiceText,
    date: formatTime(new Date(giftedAt), 'YYYY-MM-DD'),
    giftId: GIFT_CODE_TO_TYPE[productCode] ?? productCode,
    // The names may be fetched later, so screens look up the name again when they show the gift.
    giftName: atomStore.get(giftCodeToNameAtom)[productCode] ?? '',
  };
  if (voiceStatus !== GiftCabinetVoiceStatus.Ready || !heartVoiceAudio?.audioUrl) return record;

  const { audioUrl, audioDuration } = heartVoiceAudio;
  record.heartVoiceAudioUrl = audioUrl;
  record.heartVoiceAudioDuration =
    typeof audioDuration === 'number' ? audioDuration : await fetchRecordingDuration(audioUrl);
  return record;
}
