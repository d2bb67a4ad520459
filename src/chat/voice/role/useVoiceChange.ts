import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { MODAL_TOAST_PROVIDER, toast } from '@/platform/toast';
import type { VoiceProfile } from '../service/voiceApi';

interface VoiceChange<Input> {
  /** The name of this action in analytics events. */
  content: 'rename' | 'delete';
  /**
   * Changes the voice. Resolves to false if the voice is unchanged. The user has then seen the
   * reason. Rejects on other errors.
   */
  run: (voice: VoiceProfile, input: Input) => Promise<boolean>;
  /** The translation keys of the toasts. */
  successText: string;
  failureText: string;
}

/**
 * Holds the state of a modal that renames or deletes a cloned voice. `begin` opens the modal.
 * `confirm` and `close` are called by the modal.
 */
export function useVoiceChange<Input>(
  role: Contact | undefined,
  { content, run, successText, failureText }: VoiceChange<Input>,
) {
  /** The voice that the modal is open for. Undefined while the modal is closed. */
  const [target, setTarget] = useState<VoiceProfile>();
  const [isRunning, setIsRunning] = useState(false);

  const track = (event: string, { id }: VoiceProfile) =>
    sensorTrack.click(event, {
      content_info: { content, id, type: 'VOICE' },
      page_info: { id: role?.id ?? '', title: role?.name ?? '', type: 'ROLE' },
    });

  return {
    target,
    isRunning,
    begin(voice: VoiceProfile): void {
      track('voice_action_click', voice);
      setTarget(voice);
    },
    /**
     * Closes the modal. Does nothing while a request is running, because the modal must show the
     * result.
     */
    close(): void {
      if (!isRunning) setTarget(undefined);
    },
    async confirm(input: Input): Promise<void> {
      if (!target || isRunning) return;
      track('voice_action_confirm_click', target);
      const signal = getSessionSignal();
      setIsRunning(true);
      try {
        const isChanged = await run(target, input);
        if (!isChanged || signal.aborted) return;
        setTarget(undefined);
        toast.success(i18n.t(successText));
      } catch (error) {
        if (signal.aborted) return;
        showErrorToast(error, i18n.t(failureText), { providerKey: MODAL_TOAST_PROVIDER });
      } finally {
        setIsRunning(false);
      }
    },
  };
}
