import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { useEffect } from 'react';

const TAG = 'call';
const ignore = () => undefined;

/** Keeps the screen lit. A browser refuses it in a hidden tab; the call goes on either way. */
export function useKeepAwake(): void {
  useEffect(() => {
    activateKeepAwakeAsync(TAG).catch(ignore);
    return () => void deactivateKeepAwake(TAG).catch(ignore);
  }, []);
}
