import { useEffect } from 'react';
import { AlertHost, Toaster } from '@/ui/kit';
import { loadFonts } from './loadFonts';

/** What shows above every screen. */
export function AboveScreens() {
  useEffect(() => void loadFonts(), []);
  return (
    <>
      <Toaster />
      <AlertHost />
    </>
  );
}
