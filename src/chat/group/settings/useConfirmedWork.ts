import { useRef, useState } from 'react';
import { useScreenWork, type ScreenWork } from '@/ui/kit';

/** Work that the user confirms first. Its dialog stays, and lets nobody begin anew, until it ends. */
export function useConfirmedWork(work: (screen: ScreenWork) => Promise<void>) {
  const [state, setState] = useState<'idle' | 'asking' | 'busy'>('idle');
  const isBusy = useRef(false);
  const begin = useScreenWork();
  const confirm = async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    setState('busy');
    try {
      await work(begin());
    } finally {
      isBusy.current = false;
      setState('idle');
    }
  };
  return {
    ask: () => setState('asking'),
    dialog: {
      visible: state !== 'idle',
      isBusy: state === 'busy',
      onConfirm: () => void confirm(),
      onClose: () => setState((now) => (now === 'busy' ? now : 'idle')),
    },
  };
}
