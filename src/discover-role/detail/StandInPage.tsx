/*
 * Two full-screen pages for the time when there is no role to draw: a dark one with a spinner, and
 * one in the theme's background colour with an empty state.
 */
import { useTranslation } from 'react-i18next';
import { StatusBar, View } from 'react-native';
import { DiscoverRoleEmptyState, Navbar, ThemedActivityIndicator, ThemedText } from '@/ui/kit';

/** Stands in for a role on its way. The page that follows is as dark. */
export function LoadingPage({ text }: { text?: string }) {
  // The text is part of the centred column, so the spinner sits higher when there is text.
  return (
    <View className="flex-1 bg-black">
      <StatusBar barStyle="light-content" />
      <Navbar transparent backIconColor="#ffffff" />
      <View className="flex-1 items-center justify-center gap-3 pb-24">
        <ThemedActivityIndicator size="large" />
        {text ? <ThemedText className="text-white/80">{text}</ThemedText> : null}
      </View>
    </View>
  );
}

export function NoRolePage() {
  const { t } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Navbar />
      <DiscoverRoleEmptyState description={t('暂无数据，请稍后重试')} />
    </View>
  );
}
