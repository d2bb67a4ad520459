import { Stack, usePathname, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/kit';
import { NotFoundIllustration } from '@/ui/illustrations';

export function NotFoundScreen() {
  const { t } = useTranslation();
  const pathname = usePathname();
  const router = useRouter();

  // Sign-in providers redirect to a URL without a route, so open the first page instead.
  useEffect(() => {
    if (pathname.includes('oauth')) router.replace('/');
  }, [pathname, router]);

  return (
    <View className="flex-1 items-center justify-center gap-4 p-8">
      <Stack.Screen options={{ title: t('页面不存在') }} />
      <NotFoundIllustration />
      <Text role="heading" className="text-center text-[20px] font-bold leading-7 text-text">
        {t('页面不存在: {{pathname}}', { pathname })}
      </Text>
      <Button
        accessibilityRole="link"
        className="min-h-11 rounded-full bg-primary/20 px-6"
        text={t('返回首页')}
        textClassName="text-[15px] leading-5 text-text"
        onPress={() => router.replace('/')}
      />
    </View>
  );
}
