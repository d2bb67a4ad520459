import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import type { UserVoiceAction } from '@/model';
import { checkLocalFileExists, downloadFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';
import { leadToVoice } from './leadToVoice';
import type { VoiceAction } from './readVoice';
import { speakMessage } from './speakMessage';

/** The device is not asked again whenever a row scrolls into view. */
const foundFiles = new Set<string>();

async function isThere(url: string): Promise<boolean> {
  if (!foundFiles.has(url) && (await checkLocalFileExists(url))) foundFiles.add(url);
  return foundFiles.has(url);
}

/** The user's recording, fetched back when this device has lost it. */
async function fetchRecording({ url, qiniuUrl }: UserVoiceAction): Promise<string | undefined> {
  if (!qiniuUrl || (url && (await isThere(url)))) return undefined;
  return downloadFile(qiniuUrl);
}

/** Sees to it that a voice message can be heard on this device. */
export function useVoiceSound(m: VoiceAction, id: string) {
  const { message, contact, convertToAudio, editMessage } = useMessageContext();
  const [hasFailed, setHasFailed] = useState(false);

  async function speak(): Promise<boolean> {
    // What cannot be kept would be paid for at each look.
    if (m.type !== 'voice_message' || !convertToAudio) return true;
    return speakMessage({ messageId: id, action: m, contact, convertToAudio });
  }

  const prepare = useEffectEvent(async (): Promise<boolean> => {
    if (m.type === 'voice_message') {
      return (m.url && (await isThere(m.url))) || speak();
    }
    const url = await fetchRecording(m);
    if (url) editMessage(id, { ...m, url });
    return true;
  });

  // The action is read anew whenever anything about the message changes; its words tell more.
  useEffect(() => {
    prepare().then(
      (isDone) => setHasFailed(!isDone),
      (error: Error) => logger.warning('Failed to fetch a sound', error.name),
    );
  }, [message.content]);

  return {
    hasFailed,
    tryAgain: () => {
      if (leadToVoice(contact)) return;
      setHasFailed(false);
      void speak().then((isDone) => setHasFailed(!isDone));
    },
  };
}
