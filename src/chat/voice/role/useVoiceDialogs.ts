import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import type { VoiceProfile } from '../service/voiceApi';
import { deleteVoice, renameVoice } from './clonedVoices';
import type { RoleVoiceEditor } from './useRoleVoiceEditor';

interface ClonedVoiceModalState<Input> {
  /** The voice that the modal is open for. Undefined while the modal is closed. */
  target: VoiceProfile | undefined;
  /** Whether the change is being saved. */
  isRunning: boolean;
  open: (voice: VoiceProfile) => void;
  /**
   * Closes the modal. Does nothing while a request is running, because the modal must show the
   * error if the request fails.
   */
  close: () => void;
  /** Changes the voice, and then closes the modal. Never rejects. */
  confirm: (input: Input) => Promise<void>;
}

interface ClonedVoiceModalOptions<Input> {
  /** The name of the action in analytics events. */
  action: 'rename' | 'delete';
  /**
   * Changes the voice. Resolves to whether the modal can close. Rejects if a request fails, so that
   * the modal stays open and shows an error.
   */
  change: (voice: VoiceProfile, input: Input) => Promise<boolean>;
  /** The translation keys of the toasts. */
  successText: string;
  failureText: string;
}

/**
 * The state of a modal in which the user renames or deletes a cloned voice. The buttons of the
 * modal call `confirm` and `close`.
 */
function useClonedVoiceModal<Input>(
  role: Contact | undefined,
  { action, change, successText, failureText }: ClonedVoiceModalOptions<Input>,
): ClonedVoiceModalState<Input> {
  const [target, setTarget] = useState<VoiceProfile>();
  const [isRunning, setIsRunning] = useState(false);

  const track = (event: string, { id }: VoiceProfile) =>
    sensorTrack.click(event, {
      content_info: { content: action, id, type: 'VOICE' },
      page_info: { id: role?.id ?? '', title: role?.name ?? '', type: 'ROLE' },
    });

  return {
    target,
    isRunning,
    open(voice) {
      track('voice_action_click', voice);
      setTarget(voice);
    },
    close() {
      if (!isRunning) setTarget(undefined);
    },
    async confirm(input) {
      if (!target || isRunning) return;
      track('voice_action_confirm_click', target);
      const signal = getSessionSignal();
      setIsRunning(true);
      try {
        const canClose = await change(target, input);
        if (!canClose || signal.aborted) return;
        setTarget(undefined);
        toast.success(i18n.t(successText));
      } catch (error) {
        if (signal.aborted) return;
        showErrorToast(error, i18n.t(failureText), { providerKey: MODAL_TOAST_PROVIDER_KEY });
      } finally {
        setIsRunning(false);
      }
    },
  };
}

/** Holds the state of the modal that renames a cloned voice. `confirm` receives the new name. */
export const useVoiceRenameModal = ({ contact, updateVoiceName }: RoleVoiceEditor) =>
  useClonedVoiceModal<string>(contact, {
    action: 'rename',
    successText: '保存成功',
    failureText: '保存失败，请稍后重试',
    async change(voice, title) {
      // If the title is not allowed, `renameVoice` shows the reason and resolves to false.
      const isRenamed = await renameVoice(voice, title);
      if (isRenamed) updateVoiceName(voice.voiceId, title);
      return isRenamed;
    },
  });

export const useVoiceDeleteModal = ({ contact, removeVoice }: RoleVoiceEditor) =>
  useClonedVoiceModal<void>(contact, {
    action: 'delete',
    successText: '音色已删除',
    failureText: '删除失败，请稍后重试',
    async change(voice) {
      await deleteVoice(voice);
      removeVoice(voice.voiceId);
      return true;
    },
  });
