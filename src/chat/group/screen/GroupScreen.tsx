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
  /**
   * Renders the screen. If the user deletes the group on this device, the screen still renders the
   * deleted group until it has closed.
   */
  children: (group: ChatGroup) => ReactNode;
}

/** Closes the screen if the group was removed from this device, and tells the user why. */
function useCloseScreenOfRemovedGroup(isRemoved: boolean): void {
  const [session] = useState(getSessionSignal);
  useFocusEffect(
    useCallback(() => {
      // Do nothing after a sign-out, which also removes the groups, but opens another screen
      // itself.
      if (!isRemoved || session.aborted) return;
      toast(i18n.t('该群聊已解散'));
      router.dismissTo('/(tabs)');
    }, [isRemoved, session]),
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
  const exists = group !== undefined && !group.deleted;
  const [hasExisted, setHasExisted] = useState(exists);
  if (exists && !hasExisted) setHasExisted(true);
  // The record is removed when the user has deleted the group on another device.
  useCloseScreenOfRemovedGroup(hasExisted && !group);

  if (!hasExisted) return <MissingGroupScreen />;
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
