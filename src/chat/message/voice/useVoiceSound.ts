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

/**
 * Ensures that the audio of a voice message is on this device. Missing recordings of the user are
 * downloaded, and missing audio of roles is generated.
 */
export function useVoiceSound(action: VoiceAction, messageId: string) {
  const { message, contact, convertToAudio, editMessage } = useMessageContext();
  const [hasFailed, setHasFailed] = useState(false);

  /** Generates missing audio. Resolves to false if that has failed and another attempt may help. */
  const generateAudio = async (): Promise<boolean> => {
    // Without `convertToAudio`, the audio could not be stored, so each mount would generate and
    // charge for it again.
    if (action.type !== 'voice_message' || !convertToAudio) return true;
    const outcome = await speakMessage({ messageId, action, contact, convertToAudio });
    return outcome !== 'failed' && outcome !== 'noVoice';
  };

  const prepareSound = useEffectEvent(async (): Promise<boolean> => {
    if (action.type === 'voice_message') {
      const isReady = await isOnDevice(action.url);
      return isReady || generateAudio();
    }
    if (action.qiniuUrl) {
      const isReady = await isOnDevice(action.url);
      const url = isReady ? undefined : await downloadFile(action.qiniuUrl);
      if (url) editMessage(messageId, { ...action, url });
    }
    return true;
  });

  // `action` is a new object after each change of the message, so depend on the stored text
  // instead.
  useEffect(() => {
    prepareSound().then(
      (isDone) => setHasFailed(!isDone),
      (error: Error) => logger.warning('Failed to fetch a sound', error.name),
    );
  }, [message.content]);

  const retry = async () => {
    if (openVoiceChoiceIfMissing(contact)) return;
    setHasFailed(false);
    const isDone = await generateAudio();
    setHasFailed(!isDone);
  };
  return { hasFailed, retry: () => void retry() };
}
