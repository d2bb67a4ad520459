import { useCallback, useState } from 'react';
import type { Contact } from '@/model';
import { EasterEgg } from './EasterEgg';
import type { EasterEggConfig } from './easterEggs';

/** A chat's surprise during a festival: what sets it off, and what is to be seen of it. */
export function useEasterEgg(contact?: Contact) {
  const [config, setConfig] = useState<EasterEggConfig>();
  // One at a time.
  const trigger = useCallback(
    (next: EasterEggConfig) => setConfig((running) => running ?? next),
    [],
  );
  return {
    trigger,
    overlay:
      config && contact ? (
        <EasterEgg config={config} contact={contact} onDismiss={() => setConfig(undefined)} />
      ) : null,
  };
}
