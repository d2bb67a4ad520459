import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { sensorTrack } from '@/core/analytics';

/** Reports that the wallet is seen, under one payment id for all that is bought in this visit. */
export function useWalletVisit(): void {
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/more/assets');
      const session_id = sensorTrack.session_id || sensorTrack.updateSessionId();
      sensorTrack.pageView({ payment_info: { session_id, type: 'pirra' } });
    }, []),
  );
  useEffect(() => () => sensorTrack.clearSessionId(), []);
}
