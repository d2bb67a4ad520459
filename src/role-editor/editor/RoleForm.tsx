import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useGroupAvatarRefresh } from '@/chat';
import { logger } from '@/core/diagnostics';
import type { Contact } from '@/model';
import { FullScreenLoading, PageTopGradient } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { AvatarCropModal } from '../crop/AvatarCropModal';
import { RoleReviewModal } from '../review/RoleReviewModal';
import { useAvatarPicker } from '../review/useAvatarPicker';
import { useRoleReview } from '../review/useRoleReview';
import { getRoleEditorMode, hasRequired, isDirty, type RoleEditorSettings } from '../rules';
import { AvatarButton } from './AvatarButton';
import { openBackgroundImagesEditor, useCopyEditedBackgroundsToForm } from './backgroundEditing';
import { BirthdaySheet } from './BirthdaySheet';
import { CreatorTermsCheckbox } from './CreatorTermsCheckbox';
import { EditorHeader } from './EditorHeader';
import { RoleEditorFields } from './fields/RoleEditorFields';
import { RoleFormScrollView } from './RoleFormScrollView';
import { SaveBar, useSaveBarHeight } from './SaveBar';
import type { NicknamesOfRoleCreator } from './useNicknamesOfRoleCreator';
import { useLeaveEditor } from './useLeaveEditor';
import { useRoleDraft } from './useRoleDraft';
import { isRoleEditorLockedBySaving, useSaveRole } from './useSaveRole';

interface RoleFormProps {
  /** The role's settings when the form opens. */
  initialSettings: RoleEditorSettings;
  isCreate: boolean;
  /** The stored role, which may change while the form is open. Missing for a new role. */
  role?: Contact;
  names: NicknamesOfRoleCreator;
  /**
   * Set if the server must check the role's texts as soon as the form opens, so that the user sees
   * what to change.
   */
  needOptimize?: string;
}

export function RoleForm({ initialSettings, isCreate, role, names, needOptimize }: RoleFormProps) {
  const { t } = useTranslation();
  const { draftAtom, draft, setSettingsFromUser, toggleCreationMode } = useRoleDraft(
    initialSettings,
    names,
  );
  const { settings } = draft;
  const mode = getRoleEditorMode(settings);
  const [agreedToTerms, setAgreedToTerms] = useState(false);
  const [isBirthdayOpen, setIsBirthdayOpen] = useState(false);
  const saveBarHeight = useSaveBarHeight();

  useCopyEditedBackgroundsToForm(setSettingsFromUser);
  const avatar = useAvatarPicker((uri) => setSettingsFromUser((now) => ({ ...now, avatar: uri })));
  const { updateGroups, GroupAvatarAuditComponent } = useUpdateRoleInGroups();

  const { roleModal, closeRoleModal, reviewRole } = useRoleReview({
    initialSettings,
    needOptimize,
    isCreate,
    setSettingsFromUser,
  });
  const { save, step: saveStep } = useSaveRole({
    draftAtom,
    isCreate,
    agreedToTerms,
    avatarCheck: avatar.runningCheck,
    reviewRole,
    updateGroups,
  });
  const { pressBack } = useLeaveEditor({
    roleId: initialSettings.id,
    role,
    isCreate,
    isChanged: isDirty(draft),
    saveStep,
    save,
  });

  // Each keystroke renders the form. The header, the avatar, the save button and the parts of
  // `RoleEditorFields` are memoized, so they need callbacks that stay the same.
  const handlers = useStableCallbacks({
    pressBack,
    toggleCreationMode,
    pickAvatar: () => void avatar.openAvatarAlbum(),
    pickBackground: () => openBackgroundImagesEditor(settings),
    openBirthday: () => setIsBirthdayOpen(true),
    save: () => void save(),
  });
  const isComplete = hasRequired({ settings, creationMode: mode, isCreate, agreedToTerms });

  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <EditorHeader
        mode={isCreate ? mode : undefined}
        title={t('编辑角色')}
        onSwitchMode={names.isCreator ? handlers.toggleCreationMode : undefined}
        onPressBack={handlers.pressBack}
      />
      <RoleFormScrollView bottomPadding={saveBarHeight}>
        <AvatarButton
          avatar={settings.avatar}
          name={settings.name}
          isCreate={isCreate}
          onPress={handlers.pickAvatar}
        />
        <RoleEditorFields
          settings={settings}
          setSettings={setSettingsFromUser}
          mode={mode}
          isCreate={isCreate}
          onPickBackground={handlers.pickBackground}
          onPressBirthday={handlers.openBirthday}
        />
        {isCreate && mode === 'professional' ? (
          <CreatorTermsCheckbox
            isAgreed={agreedToTerms}
            onToggle={() => setAgreedToTerms((isAgreed) => !isAgreed)}
          />
        ) : null}
      </RoleFormScrollView>
      <SaveBar
        isIncomplete={!isComplete}
        disabled={isComplete && !isDirty(draft)}
        onPress={handlers.save}
      />

      <AvatarCropModal {...avatar.cropModal} />
      <GroupAvatarAuditComponent />
      <FullScreenLoading visible={isRoleEditorLockedBySaving(saveStep)} />
      <BirthdaySheet
        isOpen={isBirthdayOpen}
        birthday={settings.birthday}
        onChange={(birthday) => setSettingsFromUser((now) => ({ ...now, birthday }))}
        onClose={() => setIsBirthdayOpen(false)}
      />
      <RoleReviewModal params={roleModal} onClose={closeRoleModal} />
    </View>
  );
}

/**
 * Returns a function that updates the groups of an edited role. The form must also render
 * `GroupAvatarAuditComponent`, which draws the new avatars of the groups.
 */
function useUpdateRoleInGroups() {
  const {
    refreshGroupAvatarsForContact,
    refreshGroupMembersForContact,
    GroupAvatarAuditComponent,
  } = useGroupAvatarRefresh();

  /** Updates the group chats that contain the edited role. Never rejects. */
  const updateGroups = async (saved: Contact, baseline: Contact): Promise<void> => {
    if (saved.avatar === baseline.avatar) {
      if (saved.name !== baseline.name) refreshGroupMembersForContact(saved);
      return;
    }
    try {
      await refreshGroupAvatarsForContact(saved);
    } catch (error) {
      logger.warning('[group] refresh group avatars after role update failed', error);
    }
  };
  return { updateGroups, GroupAvatarAuditComponent };
}
