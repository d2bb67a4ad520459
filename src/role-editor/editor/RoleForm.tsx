/*
 * Holds the draft of one role and lays out the inputs that change it. Each input sends an updater
 * function to `setSettingsFromUser`, and the new draft is then rendered and passed down again. The
 * editor mode is derived from the settings in each render, so it cannot drift from them. The save
 * controls get the same draft, and also `getDraft` and the running avatar check, which they pass
 * on to the save.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { Contact } from '@/model';
import { PageTopGradient } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { useAvatarCheck } from '../review/useAvatarCheck';
import { getRoleEditorMode, type RoleEditorSettings } from '../rules';
import { AvatarButton } from './AvatarButton';
import { BirthdaySheet } from './BirthdaySheet';
import { CreatorTermsCheckbox } from './CreatorTermsCheckbox';
import { EditorHeader } from './EditorHeader';
import { RoleEditorFields } from './fields/RoleEditorFields';
import { openBackgroundImagesEditor } from './openBackgroundImagesEditor';
import { RoleFormScrollView } from './RoleFormScrollView';
import { useSaveBarHeight } from './SaveBar';
import { SaveRoleControls } from './SaveRoleControls';
import type { RoleAuthor } from './useRoleAuthor';
import { useRoleDraft } from './useRoleDraft';

interface RoleFormProps {
  /** Called once, when the form opens. */
  createInitialSettings: () => RoleEditorSettings;
  /**
   * Also decides whether the header gets a mode and whether the creator terms can appear. Both are
   * left out for a stored role.
   */
  isCreate: boolean;
  /** The stored role, which may change while the form is open. Missing for a new role. */
  storedRole?: Contact;
  /**
   * May change while the form is open. As soon as `hasCreatorAccount` is true, the header gets the
   * callback that switches the mode.
   */
  author: RoleAuthor;
  isReviewedOnOpen: boolean;
}

export function RoleForm({
  createInitialSettings,
  isCreate,
  storedRole,
  author,
  isReviewedOnOpen,
}: RoleFormProps) {
  const { t } = useTranslation();
  const { draft, getDraft, setSettingsFromUser, toggleCreationMode } = useRoleDraft(
    createInitialSettings,
    author,
  );
  const { settings } = draft;
  const mode = getRoleEditorMode(settings);
  // The avatar arrives in a callback, so it is merged into the settings of that moment. Spreading
  // the `settings` of this render instead would undo text that was typed in the meantime.
  const { startAvatarCheck, getRunningAvatarCheck } = useAvatarCheck((avatar) =>
    setSettingsFromUser((now) => ({ ...now, avatar })),
  );
  // Kept outside the draft, because it is not a setting of the role. The state lives here and not
  // in the checkbox, so it survives when a mode switch removes the checkbox.
  const [agreedToTerms, setAgreedToTerms] = useState(false);
  const [isBirthdayOpen, setIsBirthdayOpen] = useState(false);

  // Each keystroke renders the form. The header, the avatar and the parts of `RoleEditorFields` are
  // memoized, so they need callbacks that stay the same.
  const handlers = useStableCallbacks({
    toggleCreationMode,
    startAvatarCheck,
    pickBackground: () => openBackgroundImagesEditor(settings, setSettingsFromUser),
    openBirthday: () => setIsBirthdayOpen(true),
  });

  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <EditorHeader
        mode={isCreate ? mode : undefined}
        title={t('编辑角色')}
        onSwitchMode={author.hasCreatorAccount ? handlers.toggleCreationMode : undefined}
      />
      <RoleFormScrollView bottomPadding={useSaveBarHeight()}>
        <AvatarButton
          avatar={settings.avatar}
          name={settings.name}
          isCreate={isCreate}
          onPicked={handlers.startAvatarCheck}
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
            onToggle={() => setAgreedToTerms(!agreedToTerms)}
          />
        ) : null}
      </RoleFormScrollView>
      <SaveRoleControls
        draft={draft}
        getDraft={getDraft}
        setSettingsFromUser={setSettingsFromUser}
        isCreate={isCreate}
        storedRole={storedRole}
        agreedToTerms={agreedToTerms}
        getAvatarCheck={getRunningAvatarCheck}
        isReviewedOnOpen={isReviewedOnOpen}
      />
      <BirthdaySheet
        isOpen={isBirthdayOpen}
        birthday={settings.birthday}
        onChange={(birthday) => setSettingsFromUser((now) => ({ ...now, birthday }))}
        onClose={() => setIsBirthdayOpen(false)}
      />
    </View>
  );
}
