import { useEffect } from 'react';
import { configAtom, useAtom } from '@/core/state';

/** Only the immediate reply is still offered; earlier versions stored others. */
export function useReplyModeReset(): void {
  const [{ replyMode }, setConfig] = useAtom(configAtom);
  useEffect(() => {
    if (replyMode === 'immediately') return;
    setConfig((config) => ({ ...config, replyMode: 'immediately', waitTime: 3 }));
  }, [replyMode, setConfig]);
}
