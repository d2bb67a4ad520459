import { router } from 'expo-router';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { useCreatorProfile } from '@/roles/creators';
import { useLeaveOnce } from '@/ui/kit';

/** The way from a role to its creator's home: the user's own. Nobody else has one here. */
export function useCreatorHome({
  id,
  name,
  creatorName,
  sourceDeleted,
}: Contact): (() => void) | undefined {
  const { isCreator, creatorProfile } = useCreatorProfile();
  const leaveOnce = useLeaveOnce();
  if (!isCreator || !creatorName?.trim() || sourceDeleted) return undefined;

  return () =>
    leaveOnce(() => {
      sensorTrack.updateCreateRoleSessionId();
      sensorTrack.click('content_click', {
        content_info: { id: creatorProfile?.uid?.trim() || id, type: 'CREATOR' },
        page_info: { id, title: name, type: 'ROLE' },
        event_info: { current_page_name: 'CHARACTER_DETAIL' },
      });
      router.push('/more/creator-home');
    });
}
