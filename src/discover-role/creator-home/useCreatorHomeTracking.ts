/*
 * Reports a visit to a creator's home whenever the screen gains focus, and skips the report while
 * the id is empty.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';

export function useCreatorHomeTracking(id: string, title: string): void {
  useFocusEffect(
    useCallback(() => {
      if (!id) return undefined;
      sensorTrack.updateCreateRoleSessionId();
      return sensorTrack.enterPage('/more/creator-home', { id, title, type: 'CREATOR' });
    }, [id, title]),
  );
}
