import { useRef, useState } from 'react';
import { getSessionSignal } from '@/core/events';
import { communitySettingsAtom, store, useAtomValue } from '@/core/state';

type Action = () => unknown;

interface Held {
  action: Action;
  session: AbortSignal;
}

/**
 * Holds what costs something until the user has read, once, that it does. A screen shows the
 * notice while `showAiNotice` is true.
 */
export function useCommunityAiGuard() {
  const settings = useAtomValue(communitySettingsAtom);
  const [showAiNotice, setShowAiNotice] = useState(false);
  // Taken out at once, so that a second press confirms nothing.
  const held = useRef<Held | null>(null);

  function hold(next: Held | null): void {
    held.current = next;
    setShowAiNotice(next !== null);
  }

  function runWithAiNotice(action: Action): void {
    if (store.get(communitySettingsAtom).aiUsageAcknowledged) {
      action();
      return;
    }
    hold({ action, session: getSessionSignal() });
  }

  function confirmAiNotice(): void {
    const confirmed = held.current;
    hold(null);
    if (!confirmed || confirmed.session.aborted) return;
    store.set(communitySettingsAtom, (known) => ({ ...known, aiUsageAcknowledged: true }));
    confirmed.action();
  }

  return {
    settings,
    showAiNotice,
    runWithAiNotice,
    confirmAiNotice,
    closeAiNotice: () => hold(null),
  };
}
