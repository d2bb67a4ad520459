/*
 * Arranges the inputs of the role form in cards and turns their changes into updates of the
 * settings. The mode and `isCreate` choose the long texts, and `professional` mode adds cards for
 * the appearance texts and the creator's message. All values come from `settings`, and the inputs
 * report edits through the shared `changeField`, except that backgrounds and birthday only report
 * a press to the parent.
 */
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { RoleEditorMode } from '@/roles/contacts';
import { MAX_CREATOR_NAME_LENGTH, type RoleEditorSettings } from '../../rules';
import type { RoleSettingsUpdater } from '../roleDraft';
import { BackgroundImagesRow } from './BackgroundImagesRow';
import { FieldCard } from './FieldCard';
import { Item } from './Item';
import {
  CREATOR_MESSAGE_FIELD,
  getLongTextFields,
  ROLE_APPEARANCE_TEXT_FIELDS,
  type LongTextFieldConfig,
} from './longTexts';
import { LongTextField } from './LongTextField';
import { RolePersonalDetailsInputs, type ChangeFieldHandler } from './RolePersonalDetailsInputs';
import { ShortTextField } from './ShortTextField';

interface RoleEditorFieldsProps {
  settings: RoleEditorSettings;
  setSettings: (update: RoleSettingsUpdater) => void;
  mode: RoleEditorMode;
  isCreate: boolean;
  onPickBackground: () => void;
  onPressBirthday: () => void;
}

export function RoleEditorFields({
  settings,
  setSettings,
  mode,
  isCreate,
  onPickBackground,
  onPressBirthday,
}: RoleEditorFieldsProps) {
  const { t } = useTranslation();
  const isPro = mode === 'professional';
  // Builds on the latest settings and not on those of this render, so the callback changes only if
  // `setSettings` does. The memoized inputs rely on this: a new function for each keystroke would
  // render all of them again.
  const changeField: ChangeFieldHandler = useCallback(
    (field, value) => setSettings((now) => ({ ...now, [field]: value })),
    [setSettings],
  );
  // The key is the field's name and not its position, so that an input stays with its text when
  // the list around it changes.
  const renderLongText = (config: LongTextFieldConfig) => (
    <LongTextField
      key={config.field}
      config={config}
      value={settings[config.field]}
      onChange={changeField}
    />
  );
  // Passed on as single values, because `settings` is a new object after each edit. Typing in a
  // long text leaves these values equal, so the memoized rows for the background and personal
  // details are not rendered again.
  const { backgrounds, name, gender, age, height, birthday } = settings;

  return (
    <View className="gap-3">
      <BackgroundImagesRow backgrounds={backgrounds} onPress={onPickBackground} />
      <RolePersonalDetailsInputs
        name={name}
        gender={gender}
        age={age}
        height={height}
        birthday={birthday}
        isPro={isPro}
        onPressBirthday={onPressBirthday}
        onChange={changeField}
      />
      {isPro ? <FieldCard>{ROLE_APPEARANCE_TEXT_FIELDS.map(renderLongText)}</FieldCard> : null}
      <FieldCard>{getLongTextFields(mode, isCreate).map(renderLongText)}</FieldCard>
      <FieldCard>
        <Item label={t('创作者')} required>
          <ShortTextField
            accessibilityLabel={t('创作者')}
            autoComplete="off"
            maxLength={MAX_CREATOR_NAME_LENGTH}
            placeholder={t('请输入内容')}
            value={settings.creatorName ?? ''}
            onChangeText={(creatorName) => changeField('creatorName', creatorName)}
          />
        </Item>
      </FieldCard>
      {isPro ? <FieldCard>{renderLongText(CREATOR_MESSAGE_FIELD)}</FieldCard> : null}
    </View>
  );
}
