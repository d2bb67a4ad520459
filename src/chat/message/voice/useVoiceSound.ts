import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { checkLocalFileExists, downloadFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';
import { openVoiceChoiceIfMissing } from './openVoiceChoiceIfMissing';
import type { VoiceAction } from './readVoice';
import { speakMessage } from './speakMessage';

/**
 * Paths of files that are known to exist on this device. Saves a disk check each time a row scrolls
 * into view.
 */
const knownFiles = new Set<string>();

async function isOnDevice(url: string | undefined): Promise<boolean> {
  if (!url) return false;
  if (knownFiles.has(url)) return true;
  const exists = await checkLocalFileExists(url);
  if (exists) knownFiles.add(url);
  return exists;
}

/** "canRetry": the audio is missing, and another attempt may help. */
type PreparationOutcome = 'done' | 'canRetry';

/**
 * Ensures that the audio of a voice message is on this device. Missing recordings of the user are
 * downloaded, and missing audio of roles is generated.
 */
export function useVoiceSound(action: VoiceAction, messageId: string) {
  const { message, contact, convertToAudio, editMessage } = useMessageContext();
  const [hasFailed, setHasFailed] = useState(false);

  const generateAudio = async (): Promise<PreparationOutcome> => {
    // Without `convertToAudio`, the audio could not be stored, so each mount would generate and
    // charge for it again.
    if (action.type !== 'voice_message' || !convertToAudio) return 'done';
    const outcome = await speakMessage({ messageId, action, contact, convertToAudio });
    return outcome === 'failed' || outcome === 'noVoice' ? 'canRetry' : 'done';
  };

  const prepareSound = useEffectEvent(async (): Promise<PreparationOutcome> => {
    if (action.type === 'voice_message') {
      const isReady = await isOnDevice(action.url);
      return isReady ? 'done' : generateAudio();
    }
    if (action.qiniuUrl) {
      const isReady = await isOnDevice(action.url);
      const url = isReady ? undefined : await downloadFile(action.qiniuUrl);
      if (url) editMessage(messageId, { ...action, url });
    }
    return 'done';
  });

  // `action` is a new object after each change of the message, so depend on the stored text
  // instead.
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
