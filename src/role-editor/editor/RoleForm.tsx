import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { openChat } from '@/roles/openChat';
import { Blush, FullScreenLoading, goBackOrToTabs, useBackKey, useUnsavedChanges } from '@/ui/kit';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';
import { MonthDayPickerSheet } from '../birthday';
import { AvatarCropModal } from '../crop/AvatarCropModal';
import { RoleReviewModal } from '../review/RoleReviewModal';
import { useAvatarFlow } from '../review/useAvatarFlow';
import { useRoleReview } from '../review/useRoleReview';
import { hasRequired, modeOf, type Nicknames, type RoleEditorSettings } from '../rules';
import { AvatarButton } from './AvatarButton';
import { CreatorStatement } from './CreatorStatement';
import { EditorHeader } from './EditorHeader';
import { RoleEditorFields } from './fields/RoleEditorFields';
import { FormScroll } from './FormScroll';
import { SaveBar, useSaveBarHeight } from './SaveBar';
import { useBackgrounds } from './useBackgrounds';
import { useBirthday } from './useBirthday';
import { useExitChecks } from './useExitChecks';
import { useRoleForm } from './useRoleForm';
import { useSaveRole } from './useSaveRole';

interface RoleFormProps {
  /** The record with which the form opens. */
  opened: RoleEditorSettings;
  isCreate: boolean;
  /** The role as it is stored now. */
  role?: Contact;
  names: Nicknames & { isCreator: boolean };
  needOptimize?: string;
}

/** The role editor, from the moment at which its record exists. */
export function RoleForm({ opened, isCreate, role, names, needOptimize }: RoleFormProps) {
  const { t } = useTranslation();
  const form = useRoleForm(opened, isCreate, names);
  const { settings, isChanged, getSettings, setSettingsFromUser } = form;
  const mode = modeOf(settings);
  const [agreedToTerms, setAgreedToTerms] = useState(false);

  const onPickBackground = useBackgrounds(getSettings, setSettingsFromUser);
  const birthday = useBirthday(settings, setSettingsFromUser);
  const avatar = useAvatarFlow((uri) => setSettingsFromUser((now) => ({ ...now, avatar: uri })));
  const { roleModal, setRoleModal, reviewBeforeSave } = useRoleReview({
    getSettings,
    setSettingsFromUser,
    isCreate,
    needOptimize,
  });

  const areChecksOver = useRef(false);
  const { save, isBusy, savedId, GroupAvatarAuditComponent } = useSaveRole({
    getSettings,
    baseline: form.baseline,
    isCreate,
    agreedToTerms,
    getRunningCheck: avatar.getRunningCheck,
    reviewBeforeSave,
    onAccepted: () => {
      areChecksOver.current = true;
    },
  });

  const hasChanges = isChanged && !savedId;
  const discard = () => sensorTrack.clearSessionId();
  const leave = useUnsavedChanges({
    hasChanges,
    isSaving: isBusy,
    save,
    discard,
    ...(isCreate && {
      title: t('未保存的创建'),
      message: t('您有未保存的创建，是否保存？'),
      discardText: t('放弃创建'),
    }),
  });
  // Android's own key leaves without the question, but not in the middle of a save.
  useBackKey(isBusy ? goBackOrToTabs : leave);
  useExitChecks(role, leave, areChecksOver);
  useFocusEffect(
    useCallback(() => {
      if (!savedId) return;
      if (isCreate) void openChat(savedId, { replaces: true });
      else leave();
    }, [savedId, isCreate, leave]),
  );

  const press = useSteadyHandlers({
    back: () => {
      if (!hasChanges) discard();
      goBackOrToTabs();
    },
    switchMode: form.toggleCreationMode,
    avatar: () => void avatar.openAvatarAlbum(),
    save: () => void save(),
  });
  const isComplete = hasRequired({ settings, creationMode: mode, isCreate, agreedToTerms });

  return (
    <View className="flex-1 bg-background">
      <Blush />
      <EditorHeader
        mode={isCreate ? mode : undefined}
        title={t('编辑角色')}
        onSwitchMode={names.isCreator ? press.switchMode : undefined}
        onPressBack={press.back}
      />
      <FormScroll foot={useSaveBarHeight()}>
        <AvatarButton
          avatar={settings.avatar}
          name={settings.name}
          isCreate={isCreate}
          onPress={press.avatar}
        />
        <RoleEditorFields
          settings={settings}
          setSettings={setSettingsFromUser}
          mode={mode}
          isCreate={isCreate}
          onPickBackground={onPickBackground}
          onPressBirthday={birthday.onPressBirthday}
        />
        {isCreate && mode === 'professional' ? (
          <CreatorStatement
            isAgreed={agreedToTerms}
            onToggle={() => setAgreedToTerms((isAgreed) => !isAgreed)}
          />
        ) : null}
      </FormScroll>
      <SaveBar
        isIncomplete={!isComplete}
        disabled={isComplete && !isChanged}
        onPress={press.save}
      />
      <AvatarCropModal {...avatar.cropModal} />
      <GroupAvatarAuditComponent />
      <FullScreenLoading visible={isBusy} />
      <MonthDayPickerSheet {...birthday.sheet} />
      <RoleReviewModal
        params={roleModal}
        onClose={() => setRoleModal((modal) => ({ ...modal, visible: false }))}
      />
    </View>
  );
}
