import { router } from 'expo-router';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { useCreatorProfile } from '@/roles/creators';
import { useOpenScreenOnce } from '@/ui/kit';

/**
 * Returns a function that opens the user's own creator page. Returns undefined if the role does not
 * show its creator, or if the user is not a creator.
 */
export function useOpenOwnCreatorHome({
  id,
  name,
  creatorName,
  sourceDeleted,
}: Contact): (() => void) | undefined {
  const { isCreator, creatorProfile } = useCreatorProfile();
  const leaveOnce = useOpenScreenOnce();
  if (!isCreator || !creatorName?.trim() || sourceDeleted) return undefined;

  return () =>
    leaveOnce(() => {
      // Create a new session id, which analytics adds to all further events.
      sensorTrack.updateCreateRoleSessionId();
      sensorTrack.click('content_click', {
        content_info: { id: creatorProfile?.uid, type: 'CREATOR' },
        page_info: { id, title: name, type: 'ROLE' },
        event_info: { current_page_name: 'CHARACTER_DETAIL' },
      });
      router.push('/more/creator-home');
    });
}
