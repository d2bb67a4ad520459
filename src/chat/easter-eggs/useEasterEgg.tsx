import { useCallback, useState } from 'react';
import type { Contact } from '@/model';
import { EasterEgg } from './EasterEgg';
import type { EasterEggConfig } from './easterEggs';

/**
 * Returns a function that starts a festival's animation, and the overlay in which the animation
 * plays.
 */
export function useEasterEgg(contact?: Contact) {
  const [config, setConfig] = useState<EasterEggConfig>();
  // Does nothing while an animation is playing.
  const trigger = useCallback(
    (next: EasterEggConfig) => setConfig((current) => current ?? next),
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
