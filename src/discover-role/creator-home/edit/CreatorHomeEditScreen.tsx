import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { showErrorToast } from '@/core/api';
import { useProfile } from '@/core/profile';
import { useCreatorProfile } from '@/roles/creators';
import {
  Avatar,
  Button,
  Edit,
  GlassBtn,
  Navbar,
  PageTopGradient,
  SettingGroup,
  SettingRow,
  useScreenTaskStarter,
} from '@/ui/kit';
import { CreatorProfileEditSheet, type CreatorProfileField } from './CreatorProfileEditSheet';
import { useChangeCreatorAvatar } from './useChangeCreatorAvatar';

const BADGE_STYLE = { right: 0, bottom: 0, padding: 6, borderRadius: 18 };

/** The screen on which creators edit their public profile. Each change is saved immediately. */
export function CreatorHomeEditScreen() {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const { creatorProfile, isKnown, reload, update } = useCreatorProfile();
  const changeAvatar = useChangeCreatorAvatar();
  /** The field that the sheet edits. Undefined while the sheet is closed. */
  const [editedField, setEditedField] = useState<CreatorProfileField>();
  const beginOpening = useScreenTaskStarter();
  const name = creatorProfile?.name?.trim() || profile.name.trim();
  const bio = creatorProfile?.bio?.trim();

  const openSheet = async (field: CreatorProfileField) => {
    const { isStillCurrent } = beginOpening();
    if (!isKnown) {
      // Load the profile first. Otherwise, the user could overwrite a text without having seen it.
      const { data, error } = await reload();
      if (!isStillCurrent()) return;
      if (!data) {
        showErrorToast(error, t('加载失败，请稍后重试'));
        return;
      }
    }
    setEditedField(field);
  };

  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <Navbar transparent title={t('编辑主页')} />
      <ScrollView contentContainerClassName="items-center gap-8 px-4 pb-8 pt-4">
        <Button
          accessibilityLabel={t('上传头像')}
          className="overflow-visible rounded-full"
          onPress={() => void changeAvatar()}
        >
          <View className="rounded-full border-4 border-surface bg-surface">
            <Avatar uri={creatorProfile?.avatar || profile.avatar} size={120} name={name} />
          </View>
          <GlassBtn style={BADGE_STYLE}>
            <Edit width={24} height={24} />
          </GlassBtn>
        </Button>
        <SettingGroup>
          <SettingRow
            title={t('创作者名称')}
            value={name || (isKnown ? t('点击设置昵称') : undefined)}
            onPress={() => void openSheet('name')}
          />
          <SettingRow title={t('创作者简介')} value={bio} onPress={() => void openSheet('bio')} />
        </SettingGroup>
      </ScrollView>
      {editedField ? (
        <CreatorProfileEditSheet
          show
          field={editedField}
          initialValue={{ name, bio }[editedField]}
          onClose={() => setEditedField(undefined)}
          onSave={(text) => update({ [editedField]: text })}
        />
      ) : null}
    </View>
  );
}
