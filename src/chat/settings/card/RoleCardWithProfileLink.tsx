import { router, type Href } from 'expo-router';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { useCheckRouteExists } from '../../composer/actions/useCheckRouteExists';
import { getRolePageRoute } from '../rolePage';
import { getRoleAnalyticsProperties } from '../settingsTracking';
import { RoleCard } from './RoleCard';

/**
 * The card of the role. A press opens the role's page. If the app has no route for this page, the
 * card cannot be pressed.
 */
export function RoleCardWithProfileLink({ contact }: { contact: Contact }) {
  const page = getRolePageRoute(contact);
  const open = () => {
    sensorTrack.click('edit_character_click', {
      content_info: { content: 'character_from_avatar' },
      ...getRoleAnalyticsProperties(contact),
    });
    router.push(page as Href);
  };
  return (
    <RoleCard contact={contact} onPress={useCheckRouteExists()(page.pathname) ? open : undefined} />
  );
}
