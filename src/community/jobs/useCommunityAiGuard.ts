import { useRef, useState } from 'react';
import { getSessionSignal } from '@/core/events';
import { atomStore, communitySettingsAtom, useAtomValue } from '@/core/state';

/**
 * An action that costs the user money. If it returns a promise, the promise must not reject,
 * because no code waits for it.
 */
type PaidAction = () => unknown;

interface PaidActionToConfirm {
  run: PaidAction;
  session: AbortSignal;
}

/**
 * Delays the user's first paid AI action until the user has confirmed a notice about the costs.
 * Each screen that calls `runWithAiNotice` must render this notice, `CommunityAiUsageNoticeModal`.
 */
export function useCommunityAiGuard() {
  const settings = useAtomValue(communitySettingsAtom);
  const [showAiNotice, setShowAiNotice] = useState(false);
  // Use a ref, because a ref changes immediately. With state, two quick presses on the confirm
  // button could run the action twice.
  const pendingAction = useRef<PaidActionToConfirm | null>(null);

  function setPendingAction(action: PaidActionToConfirm | null): void {
    pendingAction.current = action;
    setShowAiNotice(action !== null);
  }

  function runWithAiNotice(action: PaidAction): void {
    if (atomStore.get(communitySettingsAtom).aiUsageAcknowledged) {
      action();
      return;
    }
    setPendingAction({ run: action, session: getSessionSignal() });
  }

  function confirmAiNotice(): void {
    const action = pendingAction.current;
    setPendingAction(null);
    if (!action || action.session.aborted) return;
    atomStore.set(communitySettingsAtom, (current) => ({ ...current, aiUsageAcknowledged: true }));
    action.run();
  }

  return {
    /** The user's settings, such as whether the AI comments on new posts by default. */
    settings,
    runWithAiNotice,
    showAiNotice,
    confirmAiNotice,
    closeAiNotice: () => setPendingAction(null),
  };
}
