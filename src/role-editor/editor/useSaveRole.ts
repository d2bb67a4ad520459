/*
 * Runs one save of the role at a time and exposes its progress as `step`, which `saveRole` reports
 * through `onStep`.
 */
import { useRef, useState } from 'react';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { saveRole, type RoleSaveStep, type SaveRoleOptions } from './saveRole';

export function useSaveRole(options: SaveRoleOptions) {
  const isOpen = useIsMounted();
  // A ref, because a second press can arrive before a changed `step` has been rendered.
  const isSaving = useRef(false);
  const [step, setStep] = useState<RoleSaveStep>('editing');

  /** Does nothing if a save is already running. Never rejects. */
  const save = async (): Promise<void> => {
    if (isSaving.current) return;
    isSaving.current = true;
    let isSaved = false;
    try {
      isSaved = await saveRole(options, { isOpen, onStep: setStep });
    } finally {
      isSaving.current = false;
      // Without a successful result, even after an exception, the step returns to `editing`.
      setStep(isSaved ? 'saved' : 'editing');
    }
  };

  return { save, step };
}
