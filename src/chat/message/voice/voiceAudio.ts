import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import type { VoiceMessageAction } from '@/model';
import { checkLocalFileExists, downloadFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';
import { openVoiceChoiceIfMissing } from './openVoiceChoiceIfMissing';
import type { VoiceMessageOrRecording } from './getVoiceMessageDetails';
import { generateMessageSpeech } from './generateMessageSpeech';

/**
 * Paths of files that exist on this device. This cache avoids a disk access each time a row scrolls
 * into view.
 */
const filesOnDevice = new Set<string>();

async function isFileOnDevice(url: string | undefined): Promise<boolean> {
  if (!url) return false;
  if (filesOnDevice.has(url)) return true;
  const exists = await checkLocalFileExists(url);
  if (exists) filesOnDevice.add(url);
  return exists;
}

/** The error may contain a path, so log only its name. */
const logFailure = (error: Error) => logger.warning('Failed to fetch a sound', error.name);

/**
 * Downloads a recording of the user when its row mounts, unless the file is on this device already.
 * Does nothing for messages of roles. If the download fails, the row tries again when it next
 * mounts.
 */
export function useRecordingDownload(action: VoiceMessageOrRecording, messageId: string): void {
  const { message, editMessage } = useMessageContext();
  const download = useEffectEvent(async () => {
    if (action.type !== 'user_voice' || !action.qiniuUrl) return;
    const isReady = await isFileOnDevice(action.url);
    if (isReady) return;
    const url = await downloadFile(action.qiniuUrl);
    if (url) editMessage(messageId, { ...action, url });
  });
  // Depend on the stored text, because `action` is a new object after each change of the message.
  useEffect(() => {
    download().catch(logFailure);
  }, [message.content]);
}

/**
 * Generates the audio of a role's voice message when the row mounts and the audio is missing. Does
 * nothing for recordings of the user.
 */
export function useSpeechGeneration(action: VoiceMessageOrRecording, messageId: string) {
  const { message, contact, convertToAudio } = useMessageContext();
  /** Whether the audio is missing and the user can try to generate it again. */
  const [canRetry, setCanRetry] = useState(false);

  /** Generates the audio. Resolves to true if this has failed and the user can try again. */
  const generate = async (speech: VoiceMessageAction): Promise<boolean> => {
    // Without `convertToAudio`, the audio cannot be stored. Do not generate it, because the user
    // would pay again each time the row mounts.
    if (!convertToAudio) return false;
    const outcome = await generateMessageSpeech({
      messageId,
      action: speech,
      contact,
      convertToAudio,
    });
    return outcome === 'failed' || outcome === 'noVoice';
  };

  const generateIfMissing = useEffectEvent(async (): Promise<boolean> => {
    if (action.type !== 'voice_message') return false;
    const isReady = await isFileOnDevice(action.url);
    return isReady ? false : generate(action);
  });
  useEffect(() => {
    let isLatest = true;
    generateIfMissing().then((newValue) => {
      if (isLatest) setCanRetry(newValue);
    }, logFailure);
    // When the row unmounts, ignore the result, but do not cancel the request, because the user has
    // paid for the speech.
    return () => {
      isLatest = false;
    };
  }, [message.content]);

  /** Asks the user to choose a voice if the role has none. Otherwise generates the speech again. */
  const retry = async () => {
    if (action.type !== 'voice_message' || openVoiceChoiceIfMissing(contact)) return;
    setCanRetry(false);
    const newValue = await generate(action);
    setCanRetry(newValue);
  };
  return { hasFailed: canRetry, retry: () => void retry() };
}
