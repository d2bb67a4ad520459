import { router, useFocusEffect } from 'expo-router';
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { resolveBackgrounds, resolveBotDetailId, toEditorMode, useContact } from '@/roles/contacts';
import {
  DiscoverRoleEmptyState,
  EditGlass,
  goBackOrToTabs,
  GradientButton,
  Navbar,
  RoleProfileChromeButton,
  ShareGlass,
} from '@/ui/kit';
import { shareRole } from '../../share';
import { profileFromContact } from '../roleProfile';
import { RoleProfilePreview } from '../RoleProfilePreview';
import { useOpenOwnCreatorHome } from './useOpenOwnCreatorHome';
import { useRoleRefresh } from './useRoleRefresh';

function useOwnRoleViewTracking({ id, name }: Partial<Contact>) {
  useFocusEffect(
    useCallback(() => {
      if (!id) return;
      sensorTrack.setPathname('/chat/role-detail');
      sensorTrack.updatePageInfo({ id, title: name, type: 'ROLE' });
      sensorTrack.pageView();
    }, [id, name]),
  );
}

/** The profile of one of the user's own roles, with buttons to edit and share the role. */
export function OwnRoleDetail() {
  const { t } = useTranslation();
  const { id = '', from } = useRouteParams<{ id: string; from: string }>();
  const { contact } = useContact(id);
  useOwnRoleViewTracking(contact ?? {});
  if (!contact) {
    return (
      <View className="flex-1 bg-background">
        <Navbar />
        <DiscoverRoleEmptyState description={t('暂无数据，请稍后重试')} />
      </View>
    );
  }
  return <OwnRolePage contact={contact} isFromCreatorHome={from === 'creator-home'} />;
}

interface OwnRolePageProps {
  contact: Contact;
  isFromCreatorHome: boolean;
}

function OwnRolePage({ contact, isFromCreatorHome }: OwnRolePageProps) {
  const { t } = useTranslation();
  const { avatar, backgrounds } = contact;
  const { isEditBlocked, isFirstReviewBlocked } = useRoleRefresh(contact);
  const profile = useMemo(() => profileFromContact(contact), [contact]);
  const images = useMemo(() => resolveBackgrounds({ backgrounds, avatar }), [backgrounds, avatar]);
  const canShare = contact.creationMode === 'professional' && !isFirstReviewBlocked;
  const openCreatorHome = useOpenOwnCreatorHome(contact);

  const editRole = () => {
    if (isEditBlocked) {
      toast.error(t('该角色正在审核中，无法修改'), { id: 'role-edit-blocked' });
      return;
    }
    const creationMode = toEditorMode({ remoteMode: contact.creationMode });
    router.push({ pathname: '/chat/roleEditor', params: { id: contact.id, creationMode } });
  };

  const editAndShareButtons = (
    <View className="flex-row gap-2">
      <RoleProfileChromeButton accessibilityLabel={t('编辑')} onPress={editRole}>
        <EditGlass size={40} />
      </RoleProfileChromeButton>
      {canShare ? (
        <RoleProfileChromeButton
          accessibilityLabel={t('分享')}
          onPress={() => void shareRole(resolveBotDetailId(contact), t)}
        >
          <ShareGlass size={40} />
        </RoleProfileChromeButton>
      ) : null}
    </View>
  );

  return (
    <RoleProfilePreview
      backgrounds={images}
      profile={profile}
      onClose={goBackOrToTabs}
      onCreatorPress={openCreatorHome}
      headerRight={contact.sourceDeleted ? undefined : editAndShareButtons}
      footer={
        isFromCreatorHome ? (
          <GradientButton text={t('继续聊天')} onPress={() => void openChat(contact.id)} />
        ) : undefined
      }
    />
  );
}
