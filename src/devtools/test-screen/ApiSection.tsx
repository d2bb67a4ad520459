import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { allowTestersToRepeatRegistration } from '@/account';
import { apiClient } from '@/core/api';
import type { ApiEnvironment } from '@/core/api/types';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { adAttributionClient } from '@/platform/attribution';
import { ActionButton } from '../parts/ActionButton';
import { CollapsibleTestSection } from '../parts/CollapsibleTestSection';
import { confirm } from '../parts/confirm';
import { copyWithToast } from '../parts/copyWithToast';
import { restartApp } from '../parts/restartApp';
import { ValueTile } from '../parts/ValueTile';
import { ApiCustomVersionField } from './ApiCustomVersionField';
import { DistributionChannelCard } from './DistributionChannelCard';
import { EnvironmentMenu } from './EnvironmentMenu';

/** Shown in place of a push token, because the app does not support push notifications yet. */
const PLACEHOLDER_PUSH_TOKEN = 'test';

/**
 * After the user has confirmed, turns the logger on or off and restarts the app. The app reads this
 * setting only at startup.
 */
async function setLoggerEnabled(isOn: boolean): Promise<void> {
  const isConfirmed = await confirm({
    title: '切換 Logger',
    message: '確定要切換 Logger 嗎？切換後 App 會重新啟動',
  });
  if (!isConfirmed) return;
  SyncStorage.setItem(STORAGE_KEYS.LOGGER_ENABLED, String(isOn));
  await restartApp('The logger was switched');
}

function useAdAttributionId(): string {
  const [adid, setAdid] = useState('');
  useEffect(() => {
    adAttributionClient.getAdid().then(
      (id) => setAdid(id ?? ''),
      // If the request fails, show no id.
      () => undefined,
    );
  }, []);
  return adid;
}

/** Shows a value that is copied to the clipboard when pressed. */
const CopyableValue = ({ label, value }: { label: string; value: string }) => (
  <ValueTile
    label={label}
    value={value}
    onPress={value ? () => void copyWithToast(value) : undefined}
  />
);

interface ApiSectionProps {
  environment: ApiEnvironment;
  onSwitch: (environment: ApiEnvironment) => void;
  onStored: () => void;
}

export function ApiSection({ environment, onSwitch, onStored }: ApiSectionProps) {
  const [version, setVersion] = useState(apiClient.getCustomVersion);
  const adid = useAdAttributionId();
  const isLogging = SyncStorage.getItem(STORAGE_KEYS.LOGGER_ENABLED) === 'true';

  const applyVersion = (text: string) => {
    apiClient.setCustomVersion(text);
    const applied = apiClient.getCustomVersion();
    setVersion(applied);
    onStored();
    return applied;
  };

  return (
    <CollapsibleTestSection
      isInitiallyOpen
      title="API / Logger"
      summary={`API: ${environment} · x-custom-version: ${version || '空'} · Logger: ${isLogging ? 'ON' : 'OFF'}`}
    >
      <View className="flex-row flex-wrap gap-2">
        <ActionButton
          label={isLogging ? '關閉 Logger' : '開啟 Logger'}
          onPress={() => void setLoggerEnabled(!isLogging)}
        />
        <ActionButton
          label="登入"
          variant="primary"
          onPress={() => router.navigate('/setting/sign-in')}
        />
        <ActionButton
          label="新手引導"
          variant="primary"
          onPress={() => {
            allowTestersToRepeatRegistration();
            router.navigate('/register/source');
          }}
        />
        <ActionButton
          label="測試通知"
          variant="success"
          onPress={() => void copyWithToast(PLACEHOLDER_PUSH_TOKEN)}
        />
      </View>
      <EnvironmentMenu environment={environment} onChoose={onSwitch} />
      <DistributionChannelCard />
      <ApiCustomVersionField value={version} onApply={applyVersion} />
      <CopyableValue label="ADID" value={adid} />
      <CopyableValue label="通知 Token" value={PLACEHOLDER_PUSH_TOKEN} />
    </CollapsibleTestSection>
  );
}
