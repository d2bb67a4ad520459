import { router, useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

/** Tells the user that another device has dismissed the open group, and leaves its empty screen. */
export function useLeaveGoneGroup(isGone: boolean): void {
  const [session] = useState(getSessionSignal);
  useFocusEffect(
    useCallback(() => {
      // A sign-out takes all groups away.
      if (!isGone || session.aborted) return;
      toast(i18n.t('该群聊已解散'));
      router.dismissTo('/(tabs)');
    }, [isGone, session]),
  );
}
