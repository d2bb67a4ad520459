import { useEffect, useState } from 'react';
import { loadFonts } from './loadFonts';

/** Whether the fonts are loaded, or will not be. The start picture stays until then. */
export function useAreFontsThere(): boolean {
  const [areThere, setAreThere] = useState(false);
  useEffect(() => void loadFonts().then(() => setAreThere(true)), []);
  return areThere;
}
