import { useTranslation } from 'react-i18next';
import { Modal, Text, View } from 'react-native';
import { runInBackground } from '@/core/diagnostics';
import { takeDatabaseLockAndReloadPage } from '@/store';
import { ChatActive } from '@/ui/icons';
import { GradientButton } from '@/ui/kit';

/**
 * Covers the app while another browser tab uses the chats. The button moves the chats to this tab.
 */
export function ActiveInOtherTabModal() {
  const { t } = useTranslation();
  return (
    <Modal aria-label={t('Ombrin 已在另一个标签页中打开')}>
      <View className="flex-1 items-center justify-center bg-background px-8">
        <View className="h-20 w-20 items-center justify-center rounded-full bg-primary/20">
          <ChatActive />
        </View>
        <Text role="heading" className="mt-6 text-center text-[20px] font-bold leading-7 text-text">
          {t('Ombrin 已在另一个标签页中打开')}
        </Text>
        <Text className="mt-2 text-center text-[15px] leading-[22px] text-text/70">
          {t('聊天记录一次只能在一个标签页中使用')}
        </Text>
        <GradientButton
          text={t('在此继续')}
          className="mt-8 w-full max-w-[280px]"
          onPress={() =>
            runInBackground(takeDatabaseLockAndReloadPage(), {
              module: 'start',
              operation: 'moveChatsToThisTab',
            })
          }
        />
      </View>
    </Modal>
  );
}
