import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { MODAL_TOAST, toast } from '@/platform/toast';
import type { VoiceProfile } from '../service/voiceApi';

interface VoiceChange<Input> {
  content: 'rename' | 'delete';
  /** Rejects when it fails; false when it has said already why nothing was done. */
  run: (voice: VoiceProfile, input: Input) => Promise<boolean>;
  /** What the user reads of a success and of a failure, as translation keys. */
  done: string;
  failed: string;
}

/** A change of one of the user's voices: begun from its menu, confirmed in a dialog, then run. */
export function useVoiceChange<Input>(
  role: Contact | undefined,
  { content, run, done, failed }: VoiceChange<Input>,
) {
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
    /** Its outcome shows in the dialog, so that it stays until there is one. */
    close(): void {
      if (!isRunning) setTarget(undefined);
    },
    async confirm(input: Input): Promise<void> {
      if (!target || isRunning) return;
      track('voice_action_confirm_click', target);
      const signal = getSessionSignal();
      setIsRunning(true);
      try {
        if (!(await run(target, input)) || signal.aborted) return;
        setTarget(undefined);
        toast.success(i18n.t(done));
      } catch (error) {
        if (signal.aborted) return;
        tellOnce(error, i18n.t(failed), { providerKey: MODAL_TOAST });
      } finally {
        setIsRunning(false);
      }
    },
  };
}
