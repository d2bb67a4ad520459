import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { checkLocalFileExists, downloadFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';
import { openVoiceChoiceIfMissing } from './openVoiceChoiceIfMissing';
import type { VoiceMessageOrRecording } from './readVoice';
import { speakMessage } from './speakMessage';

/**
 * Paths of files that exist on this device. This cache avoids a disk access each time a row scrolls
 * into view.
 */
const knownFiles = new Set<string>();

async function isFileOnDevice(url: string | undefined): Promise<boolean> {
  if (!url) return false;
  if (knownFiles.has(url)) return true;
  const exists = await checkLocalFileExists(url);
  if (exists) knownFiles.add(url);
  return exists;
}

/**
 * The result of an attempt to make the audio available. `canRetry`: the audio is still missing, and
 * another attempt may succeed.
 */
type AudioPreparationOutcome = 'done' | 'canRetry';

/**
 * Makes the audio of a voice message available on this device. Downloads missing recordings of the
 * user, and generates missing audio of roles.
 */
export function useVoiceSound(action: VoiceMessageOrRecording, messageId: string) {
  const { message, contact, convertToAudio, editMessage } = useMessageContext();
  const [hasFailed, setHasFailed] = useState(false);

  const generateAudio = async (): Promise<AudioPreparationOutcome> => {
    // Without `convertToAudio`, the audio cannot be stored. Do not generate it, because the user
    // would pay again each time the row mounts.
    if (action.type !== 'voice_message' || !convertToAudio) return 'done';
    const outcome = await speakMessage({ messageId, action, contact, convertToAudio });
    return outcome === 'failed' || outcome === 'noVoice' ? 'canRetry' : 'done';
  };

  const prepareSound = useEffectEvent(async (): Promise<AudioPreparationOutcome> => {
    if (action.type === 'voice_message') {
      const isReady = await isFileOnDevice(action.url);
      return isReady ? 'done' : generateAudio();
    }
    if (action.qiniuUrl) {
      const isReady = await isFileOnDevice(action.url);
      const url = isReady ? undefined : await downloadFile(action.qiniuUrl);
      if (url) editMessage(messageId, { ...action, url });
    }
    return 'done';
  });

  // Depend on the stored text, because `action` is a new object after each change of the message.
  useEffect(() => {
    prepareSound().then(
      (outcome) => setHasFailed(outcome === 'canRetry'),
      (error: Error) => logger.warning('Failed to fetch a sound', error.name),
    );
  }, [message.content]);

  const retry = async () => {
    if (openVoiceChoiceIfMissing(contact)) return;
    setHasFailed(false);
    const outcome = await generateAudio();
    setHasFailed(outcome === 'canRetry');
  };
  return { hasFailed, retry: () => void retry() };
}
