import { useCallback, useState } from 'react';
import type { Contact } from '@/model';
import { EasterEgg } from './EasterEgg';
import type { EasterEggConfig } from './easterEggs';

/**
 * Returns a function that starts the animation of a festival, and the element that shows the
 * animation.
 */
export function useEasterEggAnimation(contact?: Contact) {
  const [config, setConfig] = useState<EasterEggConfig>();
  // Starts the animation. Does nothing if an animation is already playing.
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
