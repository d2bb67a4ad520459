import { router, useFocusEffect } from 'expo-router';
import { useCallback, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { groupsAtom, useAtomValue } from '@/core/state';
import type { ChatGroup } from '@/model';
import { toast } from '@/platform/toast';
import { EmptyState, ErrorState, LoadingState, Navbar } from '@/ui/kit';
import { NotFoundIllustration } from '@/ui/illustrations';
import { useGroupConversations } from '../records/useGroupConversations';

interface GroupScreenProps {
  id: string;
  children: (group: ChatGroup) => ReactNode;
}

/**
 * Whether this screen can show the group:
 * - "missing": the group was unknown or deleted when the screen opened.
 * - "dismissedHere": the user has later deleted the group on this device.
 * - "dismissedElsewhere": the group's record was later removed from this device, usually because
 *   the user has deleted the group on another device.
 */
type GroupAvailability = 'open' | 'missing' | 'dismissedHere' | 'dismissedElsewhere';

function useGroupAvailability(group: ChatGroup | undefined): GroupAvailability {
  const isOpen = group !== undefined && !group.deleted;
  const [wasOpen, setWasOpen] = useState(isOpen);
  if (isOpen && !wasOpen) setWasOpen(true);

  if (isOpen) return 'open';
  if (!wasOpen) return 'missing';
  return group ? 'dismissedHere' : 'dismissedElsewhere';
}

/** Closes the screen if the group was deleted on another device, and tells the user why. */
function useCloseScreenOfDeletedGroup(status: GroupAvailability): void {
  const [session] = useState(getSessionSignal);
  useFocusEffect(
    useCallback(() => {
      // Ignore groups that a sign-out has removed from this device, because the sign-out opens
      // another screen.
      if (status !== 'dismissedElsewhere' || session.aborted) return;
      toast(i18n.t('该群聊已解散'));
      router.dismissTo('/(tabs)');
    }, [status, session]),
  );
}

/**
 * Renders a screen of a group. If this device does not know the group, first looks for it on the
 * server.
 */
export const GroupScreen = (props: GroupScreenProps) => (
  // The `key` resets all state of the screen if it shows another group.
  <GroupScreenContent key={props.id} {...props} />
);

function GroupScreenContent({ id, children }: GroupScreenProps) {
  const group = useAtomValue(groupsAtom).find((known) => known.id === id);
  const status = useGroupAvailability(group);
  useCloseScreenOfDeletedGroup(status);

  if (status === 'missing') return <MissingGroupScreen />;
  // If the user has just deleted the group on this device, its record still exists. Keep showing
  // the group until the screen has closed.
  return group ? children(group) : null;
}

const MissingGroupScreen = () => (
  <>
    <Navbar transparent />
    <MissingGroupContent />
  </>
);

/**
 * Looks for the group on the server. Shows a loading indicator, an error, or a message that the
 * group no longer exists.
 */
function MissingGroupContent() {
  const { t } = useTranslation();
  const { isFetching, isSuccess, refetch } = useGroupConversations();
  if (isFetching) return <LoadingState />;
  if (!isSuccess) return <ErrorState onRetry={() => void refetch()} />;
  // The server's list does not contain the group either, so the group no longer exists.
  return (
    <EmptyState
      pic={<NotFoundIllustration />}
      title={t('该群聊已解散')}
      hideDescription
      action={{ text: t('返回首页'), onPress: () => router.dismissTo('/(tabs)') }}
    />
  );
}
