import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { openWebView, ThemedText, type WebPage } from '@/ui/kit';

function PageLink({ page, text }: { page: WebPage; text: string }) {
  return (
    <Pressable
      accessibilityRole="link"
      className="min-h-11 justify-center px-1"
      onPress={() => openWebView(page)}
    >
      <ThemedText type="comment" className="font-medium underline">
        {text}
      </ThemedText>
    </Pressable>
  );
}

/** What a sign-in agrees to. */
export function Agreement() {
  const { t } = useTranslation();
  return (
    <View className="items-center">
      <ThemedText type="comment" className="text-center text-text/60">
        {t('我已阅读并同意')}
      </ThemedText>
      <View className="flex-row flex-wrap items-center justify-center">
        <PageLink page="agreement" text={t('《用户协议》')} />
        <ThemedText type="comment" className="text-text/60">
          {t('和')}
        </ThemedText>
        <PageLink page="privacy" text={t('《隐私政策》')} />
      </View>
    </View>
  );
}
