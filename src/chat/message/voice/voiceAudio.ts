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
const logFailure = (error: Error) => logger.warning('Failed to fetch a sound', error.name);

/**
 * Downloads a recording of the user when its row mounts, unless the file is on this device already.
 * Does nothing for messages of roles. If the download fails, the row tries again when it next
 * mounts.
 */
export function useDownloadMissingUserRecording(
  action: AnyVoiceMessageContent,
  messageId: string,
): void {
  const { message, editMessage } = useMessageContext();
  const download = useEffectEvent(async () => {
    if (action.type !== 'user_voice' || !action.qiniuUrl) return;
    const isReady = await isFileOnDevice(action.url);
    if (isReady) return;
    const url = await downloadFile(action.qiniuUrl);
    if (url) editMessage(messageId, { ...action, url });
  });
  // Depend on the content, not on `action`, which may be a new object with the same content. The
  // download would then begin again.
  useEffect(() => {
    download().catch(logFailure);
  }, [message.content]);
}

/**
 * Generates the missing audio of a role's voice message when the row mounts. Ignores recordings of
 * the user. If the audio could not be generated, `hasFailed` is true, and `retry` starts another
 * attempt.
 *
 * The audio costs money. `generateMessageSpeech` makes sure that the user pays only once, even if
 * several rows with the same message mount, or if an earlier attempt was interrupted.
 */
export function useGenerateMissingSpeech(action: AnyVoiceMessageContent, messageId: string) {
  const { contact, convertToAudio } = useMessageContext();
  const { text, path } = getVoiceMessageDetails(action);
  const [outcome, setOutcome] = useState<SpeechGenerationOutcome>();
  const [retryCount, setRetryCount] = useState(0);

  const generateIfMissing = useEffectEvent(
    async (): Promise<SpeechGenerationOutcome | undefined> => {
      // Without `convertToAudio`, the generated audio could not be stored. The app would generate
      // new audio each time the message appears, and the user would pay each time.
      if (action.type !== 'voice_message' || !convertToAudio) return undefined;
      const isReady = await isFileOnDevice(action.url);
      if (isReady) return undefined;
      return generateMessageSpeech({
        messageId,
        action,
        contact,
        updateVoiceMessage: convertToAudio,
      });
    },
  );
  // Do not add the whole message to the dependencies. A failed attempt changes the message, so the
  // effect would generate the audio again, and the user would pay again without having pressed
  // "retry".
  useEffect(() => {
    let isLatest = true;
    generateIfMissing().then((newOutcome) => {
      if (isLatest) setOutcome(newOutcome);
    }, logFailure);
    // When the row unmounts, ignore the outcome, but do not cancel the request, because the user has
    // paid for the speech.
    return () => {
      isLatest = false;
    };
  }, [messageId, text, path, action.url, retryCount]);

  /** Asks the user to choose a voice if the role has none. Otherwise generates the speech again. */
  const retry = () => {
    if (action.type !== 'voice_message' || openVoiceChoiceIfNeeded(contact)) return;
    // Hide the error while the new attempt is running.
    setOutcome(undefined);
    setRetryCount((count) => count + 1);
  };
  return { hasFailed: outcome === 'failed' || outcome === 'noVoice', retry };
}
