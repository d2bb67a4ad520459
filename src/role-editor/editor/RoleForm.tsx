import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useGroupAvatarRefresh } from '@/chat';
import { FullScreenLoading, PageTopGradient } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { AvatarCropModal } from '../crop/AvatarCropModal';
import { RoleReviewModal } from '../review/RoleReviewModal';
import { AvatarButton } from './AvatarButton';
import { openBackgroundImagesEditor } from './backgroundEditing';
import { BirthdaySheet } from './BirthdaySheet';
import { CreatorTermsCheckbox } from './CreatorTermsCheckbox';
import { EditorHeader } from './EditorHeader';
import { RoleEditorFields } from './fields/RoleEditorFields';
import { RoleFormScrollView } from './RoleFormScrollView';
import { SaveBar, useSaveBarHeight } from './SaveBar';
import { useRoleForm, type RoleFormOptions } from './useRoleForm';

export function RoleForm(options: RoleFormOptions) {
  const { isCreate, author } = options;
  const { t } = useTranslation();
  const { GroupAvatarAuditComponent, ...groupUpdates } = useGroupAvatarRefresh();
  const form = useRoleForm({ ...options, groupUpdates });
  const { settings, setSettingsFromUser, mode } = form;
  const [isBirthdayOpen, setIsBirthdayOpen] = useState(false);
  const saveBarHeight = useSaveBarHeight();

  // Each keystroke renders the form. The header, the avatar, the save button and the parts of
  // `RoleEditorFields` are memoized, so they need callbacks that stay the same.
  const handlers = useStableCallbacks({
    toggleCreationMode: form.toggleCreationMode,
    pickAvatar: () => void form.avatarPicker.openAvatarAlbum(),
    pickBackground: () => openBackgroundImagesEditor(settings),
    openBirthday: () => setIsBirthdayOpen(true),
    save: () => void form.save(),
  });

  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <EditorHeader
        mode={isCreate ? mode : undefined}
        title={t('编辑角色')}
        onSwitchMode={author.hasCreatorAccount ? handlers.toggleCreationMode : undefined}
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
          <CreatorTermsCheckbox isAgreed={form.agreedToTerms} onToggle={form.toggleAgreedToTerms} />
        ) : null}
      </RoleFormScrollView>
      <SaveBar
        isIncomplete={!form.isComplete}
        disabled={form.isComplete && !form.isChanged}
        onPress={handlers.save}
      />

      <AvatarCropModal {...form.avatarPicker.cropModal} />
      <FullScreenLoading visible={form.isLockedBySaving} />
      <BirthdaySheet
        isOpen={isBirthdayOpen}
        birthday={settings.birthday}
        onChange={(birthday) => setSettingsFromUser((now) => ({ ...now, birthday }))}
        onClose={() => setIsBirthdayOpen(false)}
      />
      <RoleReviewModal params={form.roleModal} onClose={form.closeRoleModal} />
      {/* Draws the avatars of the role's groups after a save. Always invisible. */}
      <GroupAvatarAuditComponent />
    </View>
  );
}
