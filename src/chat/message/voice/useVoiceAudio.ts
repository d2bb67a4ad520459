import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import type { RoleVoiceMessageContent, UserVoiceMessageContent } from '@/model';
import { checkLocalFileExists, downloadSound } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';
import { generateMessageSpeech, type VoiceAudioOutcome } from './generateMessageSpeech';
import { getVoiceMessageDetails, type AnyVoiceMessageContent } from './getVoiceMessageDetails';
import { hasVoiceOrOpenVoiceChoice } from './hasVoiceOrOpenVoiceChoice';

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
 * device. A role's speech may have to be generated first, which costs money.
 */
export function useVoiceAudio(action: AnyVoiceMessageContent, messageId: string) {
  const { contact, editMessage, convertToAudio } = useMessageContext();
  const [failedMessageId, setFailedMessageId] = useState<string>();

  async function downloadRecording(recording: UserVoiceMessageContent): Promise<VoiceAudioOutcome> {
    // Screens outside of the chat, such as the search results, provide no `editMessage`. Without
    // it, the app would download the file again each time the row mounts.
    if (!editMessage || !recording.qiniuUrl) return 'skipped';
    const url = await downloadSound(recording.qiniuUrl);
    if (!url) return 'failed';
    editMessage(messageId, { ...recording, url });
    return 'stored';
  }

  async function generateSpeech(
    speech: RoleVoiceMessageContent,
    isRetry: boolean,
  ): Promise<VoiceAudioOutcome> {
    // Screens outside of the chat cannot store the audio in the message, so do not generate it
    // there.
    if (!convertToAudio) return 'skipped';
    return generateMessageSpeech({
      messageId,
      action: speech,
      contact,
      updateVoiceMessage: convertToAudio,
      isRetry,
    });
  }

  /** Never rejects. */
  async function fetchIfMissing({ isRetry }: { isRetry: boolean }): Promise<VoiceAudioOutcome> {
    try {
      const isStored = await isFileOnDevice(action.url);
      if (isStored) return 'stored';
      return action.type === 'user_voice'
        ? await downloadRecording(action)
        : await generateSpeech(action, isRetry);
    } catch (error) {
      // The error may contain a path, so log only its name.
      logger.warning('Failed to fetch a sound', (error as Error).name);
      return 'failed';
    }
  }

  const fetchOnMount = useEffectEvent(() => fetchIfMissing({ isRetry: false }));
  // Fetch missing audio on mount, and whenever the file changes on the server (`path`) or on this
  // device (`action.url`).
  const { path } = getVoiceMessageDetails(action);
  useEffect(() => {
    let isCurrent = true;
    void fetchOnMount().then((outcome) => {
      if (isCurrent) setFailedMessageId(outcome === 'failed' ? messageId : undefined);
    });
    return () => {
      isCurrent = false;
    };
  }, [messageId, path, action.url]);

  /** Fetches the audio again. If the role has no voice, asks the user to choose one instead. */
  async function retry(): Promise<void> {
    if (action.type === 'voice_message' && !hasVoiceOrOpenVoiceChoice(contact)) return;
    setFailedMessageId(undefined);
    const outcome = await fetchIfMissing({ isRetry: true });
    if (outcome === 'failed') setFailedMessageId(messageId);
  }

  return { hasFailed: failedMessageId === messageId, retry: () => void retry() };
}
