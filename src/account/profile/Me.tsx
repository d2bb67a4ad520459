import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useProfile } from '@/core/profile';
import { Blush, Navbar, SettingGroup, SettingRow } from '@/ui/kit';
import { BirthdayModal } from './BirthdayModal';
import { EditableAvatar } from './EditableAvatar';
import { GenderModal } from './GenderModal';
import { NameModal } from './NameModal';
import { useAvatarChange } from './useAvatarChange';

type Field = 'name' | 'gender' | 'birthday';

/** Where the user edits their profile. */
export function Me() {
  const { t } = useTranslation();
  const { name, gender, birthday } = useProfile().profile;
  const changeAvatar = useAvatarChange();
  const [edited, setEdited] = useState<Field>();
  /** Each editor closes itself alone, also when it has been saving while the next one opened. */
  const editorOf = (field: Field) => ({
    show: edited === field,
    onClose: () => setEdited((current) => (current === field ? undefined : current)),
  });

  return (
    <View className="flex-1 bg-background">
      <Blush />
      <Navbar transparent title={t('编辑')} />
      <ScrollView contentContainerClassName="items-center gap-8 px-4 pb-8 pt-4">
        <EditableAvatar label={t('上传头像')} onPress={() => void changeAvatar()} />
        <SettingGroup>
          <SettingRow title={t('昵称')} value={name} onPress={() => setEdited('name')} />
          <SettingRow
            title={t('性别')}
            value={gender && t(gender === 'male' ? '男' : '女')}
            onPress={() => setEdited('gender')}
          />
          <SettingRow title={t('生日')} value={birthday} onPress={() => setEdited('birthday')} />
        </SettingGroup>
      </ScrollView>
      <NameModal {...editorOf('name')} />
      <GenderModal {...editorOf('gender')} />
      <BirthdayModal {...editorOf('birthday')} />
    </View>
  );
}
