import { router } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { groupsAtom, useAtomValue } from '@/core/state';
import type { ChatGroup } from '@/model';
import { EmptyState, ErrorState, LoadingState, Navbar } from '@/ui/kit';
import { LostPicture } from '@/ui/pictures';
import { useGroupConversations } from '../records/useGroupConversations';
import { useLeaveGoneGroup } from './useLeaveGoneGroup';

interface GroupScreenProps {
  /** The group's id on this device. */
  id: string;
  children: (group: ChatGroup) => ReactNode;
}

/** A screen of a group, for as long as there is one. */
export function GroupScreen({ id, children }: GroupScreenProps) {
  const group = useAtomValue(groupsAtom).find((one) => one.id === id);
  const isOpen = group !== undefined && !group.deleted;
  const [wasOpen] = useState(isOpen);
  useLeaveGoneGroup(wasOpen && !group);
  if (group && (isOpen || wasOpen)) return children(group);
  return wasOpen ? null : <MissingGroup />;
}

/** An address may lead to a group that was made on another device, or that nobody has any more. */
function MissingGroup() {
  const { t } = useTranslation();
  const { isFetching, isError, refetch } = useGroupConversations();
  return (
    <>
      <Navbar transparent />
      {isFetching ? (
        <LoadingState />
      ) : isError ? (
        <ErrorState onRetry={() => void refetch()} />
      ) : (
        <EmptyState
          pic={<LostPicture />}
          title={t('该群聊已解散')}
          hideDescription
          action={{ text: t('返回首页'), onPress: () => router.dismissTo('/(tabs)') }}
        />
      )}
    </>
  );
}
