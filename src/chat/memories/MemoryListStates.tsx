import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable, View, type LayoutChangeEvent } from 'react-native';
import { ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { NoChatsIllustration } from '@/ui/illustrations';

export function MemoryListSpinner() {
  const { t } = useTranslation();
  return (
    <ThemedActivityIndicator size="small" accessibilityLabel={t('加载中...')} className="py-6" />
  );
}

export const CenteredMemoryListSpinner = () => (
  <View className="flex-1 justify-center">
    <MemoryListSpinner />
  </View>
);

export function NoMemories() {
  const { t } = useTranslation();
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      className="flex-1 items-center justify-center gap-4 p-6"
      onPress={Keyboard.dismiss}
    >
      <NoChatsIllustration />
      <ThemedText type="moment" className="text-center text-text/70">
        {t('还没有记忆内容，开始聊天后角色会自动记录...')}
      </ThemedText>
    </Pressable>
  );
}

/** Reminds the user to save. Shown below the list while the user is editing. */
export function SaveMemoriesReminder({
  onLayout,
}: {
  onLayout: (event: LayoutChangeEvent) => void;
}) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      className="border-t border-text/10 px-4 py-2.5"
      onPress={Keyboard.dismiss}
      onLayout={onLayout}
    >
      <ThemedText type="comment" className="text-center text-text/70">
        {t('修改后记得保存哦')}
      </ThemedText>
    </Pressable>
  );
}
