import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { checkLocalFileExists, downloadFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';
import { openVoiceChoiceIfNeeded } from './openVoiceChoiceIfNeeded';
import { getVoiceMessageDetails, type AnyVoiceMessageContent } from './getVoiceMessageDetails';
import { generateMessageSpeech, type SpeechGenerationOutcome } from './generateMessageSpeech';

/**
 * Paths of files that exist on this device. This cache avoids a disk access each time a row scrolls
 * into view. Paths need not be removed, because a file is deleted only together with its message.
 */
const existingFilePaths = new Set<string>();

async function isFileOnDevice(url: string | undefined): Promise<boolean> {
  if (!url) return false;
  if (existingFilePaths.has(url)) return true;
  const exists = await checkLocalFileExists(url);
  if (exists) existingFilePaths.add(url);
  return exists;
}

/** The error may contain a path, so log only its name. */
const logFailure = (error: unknown) =>
  logger.warning('Failed to fetch a sound', (error as Error).name);

/**
 * Downloads a recording of the user when its row mounts, unless the file is on this device already.
 * Does nothing for messages of roles. If the download fails, `hasFailed` is true, and `retry` starts
 * another attempt.
 */
export function useDownloadMissingUserRecording(action: AnyVoiceMessageContent, messageId: string) {
  const { editMessage } = useMessageContext();
  const [hasFailed, setHasFailed] = useState(false);

  /** Resolves to whether the download has failed. Never rejects. */
  const downloadIfMissing = async (): Promise<boolean> => {
    if (action.type !== 'user_voice' || !action.qiniuUrl) return false;
    try {
      const isReady = await isFileOnDevice(action.url);
      if (isReady) return false;
      const url = await downloadFile(action.qiniuUrl);
      if (url) editMessage?.(messageId, { ...action, url });
      return !url;
    } catch (error) {
      logFailure(error);
      return true;
    }
  };

  const { path } = getVoiceMessageDetails(action);
  const downloadOnMount = useEffectEvent(downloadIfMissing);
  useEffect(() => {
    void downloadOnMount().then(setHasFailed);
  }, [messageId, path, action.url]);

  const retry = () => {
    setHasFailed(false);
    void downloadIfMissing().then(setHasFailed);
  };
  return { hasFailed, retry };
}

/**
 * Generates the missing audio of a role's voice message when the row mounts. Ignores recordings of
 * the user. If the audio could not be generated, `hasFailed` is true, and `retry` starts another
 * attempt.
 *
 * The audio costs money, but `generateMessageSpeech` makes sure that the user pays only once, no
 * matter how often this hook calls it.
 */
export function useGenerateMissingSpeech(action: AnyVoiceMessageContent, messageId: string) {
  const { contact, convertToAudio } = useMessageContext();
  const { path } = getVoiceMessageDetails(action);
  const [outcome, setOutcome] = useState<SpeechGenerationOutcome>();

  /** Resolves to undefined if there is nothing to generate. Never rejects. */
  const generateIfMissing = async (
    isRetry: boolean,
  ): Promise<SpeechGenerationOutcome | undefined> => {
    // `convertToAudio` stores the generated audio in the message. If this function is missing,
    // generate no audio, because the user would pay for audio that cannot be stored.
    if (action.type !== 'voice_message' || !convertToAudio) return undefined;
    try {
      const isReady = await isFileOnDevice(action.url);
      if (isReady) return undefined;
    } catch (error) {
      logFailure(error);
      return 'failed';
    }
    return generateMessageSpeech({
      messageId,
      action,
      contact,
      updateVoiceMessage: convertToAudio,
      isRetry,
    });
  };

  const generateOnMount = useEffectEvent(() => generateIfMissing(false));
  useEffect(() => {
    void generateOnMount().then(setOutcome);
  }, [messageId, path, action.url]);

  /** Asks the user to choose a voice if the role has none. Otherwise generates the speech again. */
  const retry = () => {
    if (action.type !== 'voice_message' || openVoiceChoiceIfNeeded(contact)) return;
    // Hide the error while the new attempt is running.
    setOutcome(undefined);
    void generateIfMissing(true).then(setOutcome);
  };
  return { hasFailed: outcome === 'failed' || outcome === 'noVoice', retry };
}
