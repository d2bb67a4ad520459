import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { AbortedError } from '@/core/events';
import { IMAGE_UPLOAD_TOAST_OPTIONS, pickImageOrShowError } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { toast } from '@/platform/toast';
import { Navbar, PageTopGradient, SettingGroup, SettingRow } from '@/ui/kit';
import { BirthdayModal } from './BirthdayModal';
import { EditableAvatar } from './EditableAvatar';
import { GenderModal } from './GenderModal';
import { NameModal } from './NameModal';

type EditableField = 'name' | 'gender' | 'birthday';

function useAvatarPicker(): () => Promise<void> {
  const { t } = useTranslation();
  const { update } = useProfile();
  return async () => {
    const errorText = '更新失败，请重试';
    const avatar = await pickImageOrShowError({ aspect: [1, 1], purpose: 'avatar', errorText });
    if (!avatar) return;
    try {
      await update({ avatar });
      toast.success(t('切换成功'), IMAGE_UPLOAD_TOAST_OPTIONS);
      sensorTrack.click('submit_profile_click', {
        content_info: { content: avatar, title: 'avatar' },
      });
    } catch (error) {
      if (error instanceof AbortedError) toast.dismiss(IMAGE_UPLOAD_TOAST_OPTIONS.id);
      else toast.error(t(errorText), IMAGE_UPLOAD_TOAST_OPTIONS);
    }
  };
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
