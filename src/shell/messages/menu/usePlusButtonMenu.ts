import { useState } from 'react';
import { groupPlusRedDotSeenAtom, useAtom } from '@/core/state';

/**
 * The state of the "+" button's menu, which creates roles and group chats. The menu is mounted when
 * it is first opened, because its code loads only then.
 */
export function usePlusButtonMenu() {
  const [state, setState] = useState<'never opened' | 'open' | 'closed'>('never opened');
  const [isPlusSeen, setIsPlusSeen] = useAtom(groupPlusRedDotSeenAtom);
  return {
    isMounted: state !== 'never opened',
    isOpen: state === 'open',
    hasRedDot: !isPlusSeen,
    toggle: () => {
      if (!isPlusSeen) setIsPlusSeen(true);
      setState((current) => (current === 'open' ? 'closed' : 'open'));
    },
    close: () => setState('closed'),
  };
}
