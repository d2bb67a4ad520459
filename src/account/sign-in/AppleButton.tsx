import { useAtomValue } from 'jotai';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { sensorTrack } from '@/core/analytics';
import { loginTypeAtom } from '@/core/state';
import { LoginType } from '@/model';
import { Button, ThemedText } from '@/ui/kit';
import { useSignIn } from '../auth/useSignIn';

const AppleLogo = ({ opacity }: { opacity: number }) => (
  <Svg width={20} height={24} viewBox="0 0 20 24" opacity={opacity}>
    <Path
      fill="white"
      d="M16.4 12.7c0-2.6 2.1-3.8 2.2-3.9-1.2-1.8-3.1-2-3.7-2-1.6-.2-3.1.9-3.9.9s-2-.9-3.3-.9c-1.7 0-3.3 1-4.2 2.5-1.8 3.1-.5 7.7 1.3 10.2.9 1.3 1.9 2.7 3.2 2.6 1.3 0 1.8-.8 3.4-.8s2 .8 3.4.8c1.4 0 2.3-1.3 3.1-2.5 1-1.4 1.4-2.8 1.4-2.9 0 0-2.9-1.1-2.9-4zM13.8 5.1c.7-.9 1.2-2 1-3.2-1 0-2.2.7-3 1.6-.6.7-1.2 1.9-1 3 1.1.1 2.3-.6 3-1.4z"
    />
  </Svg>
);

function LastUsedBadge() {
  const { t } = useTranslation();
  return (
    <View className="absolute -top-2.5 right-4 rounded-full bg-warning px-2 py-1">
      <ThemedText type="sm" color="white">
        {t('上次登录')}
      </ThemedText>
    </View>
  );
}

/** Sign in with Apple. */
export function AppleButton() {
  const { t } = useTranslation();
  const { loading, appleLogin } = useSignIn();
  const isLastUsed = useAtomValue(loginTypeAtom) === LoginType.APPLE;

  const press = () => {
    sensorTrack.click('account_login_click', { content_info: { content: 'apple' } });
    void appleLogin();
  };

  return (
    <View>
      <Button
        variant="confirm"
        disabled={loading}
        onPress={press}
        slot={<AppleLogo opacity={loading ? 0.5 : 1} />}
        text={loading ? t('登录中...') : t('Apple登录')}
      />
      {isLastUsed ? <LastUsedBadge /> : null}
    </View>
  );
}
