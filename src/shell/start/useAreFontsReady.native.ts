import { useEffect, useState } from 'react';
import { loadFonts } from './loadFonts';

/**
 * Returns whether the fonts are loaded or have failed to load. The splash screen stays visible
 * until then.
 */
export function useAreFontsReady(): boolean {
  const [areReady, setAreReady] = useState(false);
  useEffect(() => {
    // Never rejects. If the fonts cannot be loaded, the app uses the system font.
    void loadFonts().then(() => setAreReady(true));
  }, []);
  return areReady;
}
