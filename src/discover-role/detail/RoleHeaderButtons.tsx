/*
 * Builds the buttons at the top right of a published role's page. The bot's creator id, compared
 * with the signed-in user, decides which buttons appear: the owner gets the edit button, and the
 * share button depends on ownership, editor mode and review state.
 */
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import type { Contact } from '@/model';
import { shareRole } from '@/role-editor';
import { isCreatorRoleOwner, isFirstReviewBlocked, toEditorMode } from '@/roles';
import { EditGlass, RoleProfileChromeButton, ShareGlass } from '@/ui/kit';
import type { PublishedRole } from './publishedRole';
import { useOpenRoleEditor } from './useOpenRoleEditor';

interface RoleHeaderButtonsProps {
  botId?: string;
  publishedRole?: PublishedRole;
  /** The role in the user's own list. Undefined if the user has not added the role. */
  chatRole?: Contact;
}

/** The buttons to share the role and, for its creator, to edit it. */
export function RoleHeaderButtons({ botId, publishedRole, chatRole }: RoleHeaderButtonsProps) {
  const { t } = useTranslation();
  const { bot, role } = publishedRole ?? {};
  const { id: userUid } = useProfile().profile;
  const isOwner = isCreatorRoleOwner({ creatorUid: bot?.creatorUid, userUid });
  const mode = toEditorMode({ remoteMode: role?.creationMode });
  // Other users can share in any mode. An owner needs the "professional" mode and a role whose
  // first review does not block it.
  const canShare = !isOwner || (mode === 'professional' && !isFirstReviewBlocked(role));
  // `||` also replaces empty strings: an empty `templateId` falls back to `botId`, and an empty
  // nickname to the contact's name.
  const share = () =>
    void shareRole(botId, t, {
      templateId: bot?.templateId || (botId ?? ''),
      characterName: bot?.nickname || (chatRole?.name ?? ''),
      roleId: chatRole?.serverId || chatRole?.id,
    });

  return (
    <View className="flex-row gap-2">
      {isOwner && botId && publishedRole ? (
        <EditRoleButton botId={botId} publishedRole={publishedRole} />
      ) : null}
      {canShare ? (
        <RoleProfileChromeButton accessibilityLabel={t('分享')} onPress={share}>
          <ShareGlass size={40} />
        </RoleProfileChromeButton>
      ) : null}
    </View>
  );
}

interface EditRoleButtonProps {
  botId: string;
  publishedRole: PublishedRole;
}

/**
 * A separate component, so that `useOpenRoleEditor` runs just for owners and gets a `botId` and a
 * `publishedRole` that are both defined.
 */
function EditRoleButton({ botId, publishedRole }: EditRoleButtonProps) {
  const { t } = useTranslation();
  const openEditor = useOpenRoleEditor(botId, publishedRole);
  return (
    <RoleProfileChromeButton accessibilityLabel={t('编辑')} onPress={openEditor}>
      <EditGlass size={40} />
    </RoleProfileChromeButton>
  );
}
