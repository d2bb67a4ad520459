import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { pickAndSaveImage } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { Navbar, PageTopGradient, SettingGroup, SettingRow } from '@/ui/kit';
import { BirthdayModal } from './BirthdayModal';
import { EditableAvatar } from './EditableAvatar';
import { GenderModal } from './GenderModal';
import { NameModal } from './NameModal';

type EditableField = 'name' | 'gender' | 'birthday';

function useAvatarPicker(): () => Promise<void> {
  const { update } = useProfile();
  return () =>
    pickAndSaveImage({
      aspect: [1, 1],
      purpose: 'avatar',
      async save(avatar) {
        await update({ avatar });
        sensorTrack.click('submit_profile_click', {
          content_info: { content: avatar, title: 'avatar' },
        });
      },
      successText: '切换成功',
      errorText: '更新失败，请重试',
    });
}

/** The screen on which users edit their profile. */
export function Me() {
  const { t } = useTranslation();
  const { name, gender, birthday } = useProfile().profile;
  const changeAvatar = useAvatarPicker();
  const [openEditor, setOpenEditor] = useState<EditableField>();
  /**
   * An editor may finish saving after the user has opened another editor. So each editor closes
   * only itself, not the editor that is open at that time.
   */
  const getEditorProps = (field: EditableField) => ({
    show: openEditor === field,
    onClose: () => setOpenEditor((current) => (current === field ? undefined : current)),
  });

  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <Navbar transparent title={t('编辑')} />
      <ScrollView contentContainerClassName="items-center gap-8 px-4 pb-8 pt-4">
        <EditableAvatar label={t('上传头像')} onPress={() => void changeAvatar()} />
        <SettingGroup>
          <SettingRow title={t('昵称')} value={name} onPress={() => setOpenEditor('name')} />
          <SettingRow
            title={t('性别')}
            value={gender && t(gender === 'male' ? '男' : '女')}
            onPress={() => setOpenEditor('gender')}
          />
          <SettingRow
            title={t('生日')}
            value={birthday}
            onPress={() => setOpenEditor('birthday')}
          />
        </SettingGroup>
      </ScrollView>
      <NameModal {...getEditorProps('name')} />
      <GenderModal {...getEditorProps('gender')} />
      <BirthdayModal {...getEditorProps('birthday')} />
    </View>
  );
}
