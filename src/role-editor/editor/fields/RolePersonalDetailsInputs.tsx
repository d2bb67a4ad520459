/*
 * Shows the short personal details of a role in one card. Name, gender, age and height are edited
 * in place and go to `onChange` with the name of their field. The birthday row only calls
 * `onPressBirthday`, and the chosen date comes back through the `birthday` prop.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { formatMonthDayDisplay } from '@/roles/birthday';
import { Arrow } from '@/ui/icons';
import { Button } from '@/ui/kit';
import { MAX_ROLE_NAME_LENGTH, type RoleEditorSettings } from '../../rules';
import { FieldCard } from './FieldCard';
import { GenderButtons } from './GenderButtons';
import { Item } from './Item';
import { ShortTextField } from './ShortTextField';

/**
 * Ties the value to the field: `value` must have the type that this `field` has in
 * `RoleEditorSettings`, so a mismatched pair does not compile.
 */
export type ChangeFieldHandler = <Field extends keyof RoleEditorSettings>(
  field: Field,
  value: RoleEditorSettings[Field],
) => void;

/**
 * Limits the number of characters in age and height, which are edited as text. It does not limit
 * the value of the number.
 */
const MAX_NUMBER_INPUT_DIGITS = 10;

type RolePersonalDetails = Pick<
  RoleEditorSettings,
  'name' | 'gender' | 'age' | 'height' | 'birthday'
>;

interface RolePersonalDetailsInputsProps extends RolePersonalDetails {
  isPro: boolean;
  onChange: ChangeFieldHandler;
  onPressBirthday: () => void;
}

/** The inputs for name and gender, and in `professional` mode also age, height and birthday. */
export const RolePersonalDetailsInputs = memo(function RolePersonalDetailsInputs({
  name,
  gender,
  age = '',
  height = '',
  birthday,
  isPro,
  onChange,
  onPressBirthday,
}: RolePersonalDetailsInputsProps) {
  const { t, i18n } = useTranslation();
  // Used both as the visible text and in the button's accessibility label. If it is empty, the
  // `trim` there removes the space that would be left after the word for birthday.
  const formattedBirthday = formatMonthDayDisplay(birthday, i18n.language);
  // Shared by both modes. The rows need keys because they are in an array.
  const basicRows = [
    <Item key="name" label={t('昵称')} required>
      <ShortTextField
        accessibilityLabel={t('昵称')}
        maxLength={MAX_ROLE_NAME_LENGTH}
        placeholder={isPro ? t('请输入角色昵称') : t('例如：小夏')}
        value={name}
        onChangeText={(text) => onChange('name', text)}
      />
    </Item>,
    <Item key="gender" label={t('性别')} required>
      <GenderButtons value={gender} onChange={(newGender) => onChange('gender', newGender)} />
    </Item>,
  ];
  if (!isPro) return <FieldCard>{basicRows}</FieldCard>;
  // `FieldCard` flattens `basicRows` into the other children, so the card has five rows with four
  // lines between them. Wrapping the two rows in a fragment would make them count as one field,
  // without a line between name and gender.
  return (
    <FieldCard>
      {basicRows}
      <Item label={t('年龄')} required>
        <ShortTextField
          accessibilityLabel={t('年龄')}
          keyboardType="number-pad"
          maxLength={MAX_NUMBER_INPUT_DIGITS}
          unit={t('岁').trim()}
          value={age}
          onChangeText={(text) => onChange('age', text)}
        />
      </Item>
      <Item label={t('身高')} required>
        <ShortTextField
          accessibilityLabel={t('身高')}
          keyboardType="number-pad"
          maxLength={MAX_NUMBER_INPUT_DIGITS}
          unit="cm"
          value={height}
          onChangeText={(text) => onChange('height', text)}
        />
      </Item>
      <Button
        accessibilityLabel={`${t('生日')} ${formattedBirthday}`.trim()}
        className="items-stretch"
        onPress={onPressBirthday}
      >
        <View className="flex-1">
          <Item label={t('生日')} required>
            <View className="flex-row items-center gap-2">
              <Text className="text-[16px] leading-6 text-text">{formattedBirthday}</Text>
              <Arrow />
            </View>
          </Item>
        </View>
      </Button>
    </FieldCard>
  );
});
