import { useEffect, useState } from 'react';
import { loadFonts } from './loadFonts';

/** Whether loading the fonts has ended. The splash screen stays until then. */
export function useAreFontsReady(): boolean {
  const [areReady, setAreReady] = useState(false);
  useEffect(() => {
    // Never rejects. Without the fonts, the app uses the system's font.
    void loadFonts().then(() => setAreReady(true));
  }, []);
  return areReady;
}
