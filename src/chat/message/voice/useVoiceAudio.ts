import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import type { RoleVoiceMessageContent, UserVoiceMessageContent } from '@/model';
import { checkLocalFileExists, downloadFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';
import { generateMessageSpeech } from './generateMessageSpeech';
import { getVoiceMessageDetails, type AnyVoiceMessageContent } from './getVoiceMessageDetails';
import { openVoiceChoiceIfNeeded } from './openVoiceChoiceIfNeeded';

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

/**
 * Fetches the audio of a voice message when the message's row mounts, unless the file is on this
 * device already. Recordings of the user are downloaded. The speech of roles is generated, which
 * costs money, but `generateMessageSpeech` makes sure that the user pays only once.
 *
 * If the audio could not be fetched, `hasFailed` is true, and `retry` starts another attempt.
 */
export function useVoiceAudio(action: AnyVoiceMessageContent, messageId: string) {
  const { contact, editMessage: storeRecordingPath, convertToAudio } = useMessageContext();
  const [hasFailed, setHasFailed] = useState(false);

  // The following functions resolve to whether the audio could not be fetched. They fetch only audio
  // that can be stored in the message, because each row would otherwise fetch it again.

  async function downloadRecording(recording: UserVoiceMessageContent): Promise<boolean> {
    if (!storeRecordingPath || !recording.qiniuUrl) return false;
    const url = await downloadFile(recording.qiniuUrl);
    if (url) storeRecordingPath(messageId, { ...recording, url });
    return !url;
  }

  async function generateSpeech(
    speech: RoleVoiceMessageContent,
    isRetry: boolean,
  ): Promise<boolean> {
    if (!convertToAudio) return false;
    const outcome = await generateMessageSpeech({
      messageId,
      action: speech,
      contact,
      updateVoiceMessage: convertToAudio,
      isRetry,
    });
    return outcome === 'failed';
  }

  /** Never rejects. */
  async function fetchIfMissing({ isRetry }: { isRetry: boolean }): Promise<boolean> {
    try {
      const isReady = await isFileOnDevice(action.url);
      if (isReady) return false;
      return action.type === 'user_voice'
        ? await downloadRecording(action)
        : await generateSpeech(action, isRetry);
    } catch (error) {
      // The error may contain a path, so log only its name.
      logger.warning('Failed to fetch a sound', (error as Error).name);
      return true;
    }
  }

  const { path } = getVoiceMessageDetails(action);
  const fetchOnMount = useEffectEvent(() => fetchIfMissing({ isRetry: false }));
  useEffect(() => {
    let isCurrent = true;
    void fetchOnMount().then((isFailure) => {
      if (isCurrent) setHasFailed(isFailure);
    });
    return () => {
      isCurrent = false;
    };
  }, [messageId, path, action.url]);

  /** If the role has no voice, asks the user to choose one instead. */
  function retry(): void {
    if (action.type === 'voice_message' && openVoiceChoiceIfNeeded(contact)) return;
    // Hide the error during the new attempt.
    setHasFailed(false);
    void fetchIfMissing({ isRetry: true }).then(setHasFailed);
  }
  return { hasFailed, retry };
}
