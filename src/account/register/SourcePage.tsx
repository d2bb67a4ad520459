import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { updateUtmSource } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { openScreenAndCloseOthers } from '@/session';
import { Link as LinkIcon } from '@/ui/icons';
import { ThemedInput, ThemedText } from '@/ui/kit';
import { completeRegistration } from './registration';
import { OPTIONS, type ReferralSourceOption } from './referralSourceOptions';
import { PencilIcon } from './referralSourceIcons';
import { ReferralSourceChips } from './ReferralSourceChips';
import { ReferralSourceIllustration } from './ReferralSourceIllustration';
import { ProceedButton } from '../sign-in/ProceedButton';
import { OnlyDuringRegistration } from './OnlyDuringRegistration';
import { RegistrationStepPage } from './RegistrationStepPage';
import { useRegistrationStep } from './useRegistrationStep';

const MAX_REFERRAL_SOURCE_DETAILS_LENGTH = 1000;

function ReferralSourceStep() {
  const { t } = useTranslation();
  const [option, setOption] = useState<ReferralSourceOption>();
  /** The text of the field for details. Kept when the user chooses another option. */
  const [description, setDescription] = useState('');

  const save = async () => {
    if (!option) throw new Error('The button is disabled until an option is chosen');
    const utmDescription = description.trim() || undefined;
    await updateUtmSource({ utmSource: option.value, utmDescription });
    // The server gives the user Pirra (the in-app currency) for this step, so reload the balance.
    void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  };
  const { isBusy, submit } = useRegistrationStep(save, () => {
    completeRegistration();
    openScreenAndCloseOthers('/(tabs)/discover-role');
  });

  return (
    <RegistrationStepPage
      step={3}
      title={t('你是从何得知ombrin的？')}
      footer={
        <ProceedButton disabled={!option} isBusy={isBusy} text={t('完成')} onPress={submit} />
      }
    >
      <ReferralSourceIllustration />
      <ReferralSourceChips options={OPTIONS} chosen={option} onChoose={setOption} />
      {option ? (
        <View className="mt-5 h-[52px] w-full max-w-[420px] flex-row items-center gap-2.5 rounded-full border border-transparent bg-surface px-5 web:focus-within:border-primary">
          {option.details === 'description' ? <PencilIcon /> : <LinkIcon size={20} />}
          <ThemedInput
            accessibilityLabel={option.placeholder ? t(option.placeholder) : t(option.text)}
            placeholder={option.placeholder && t(option.placeholder)}
            value={description}
            onChangeText={setDescription}
            maxLength={MAX_REFERRAL_SOURCE_DETAILS_LENGTH}
            returnKeyType="done"
            className="min-w-0 flex-1 text-[15px]"
          />
        </View>
      ) : null}
      <ThemedText type="comment" className="mt-4 text-center text-text/70">
        {t('完善信息，可获得新人pirra奖励')}
      </ThemedText>
    </RegistrationStepPage>
  );
}

/** The step in which new users say where they heard about the app. */
export const SourcePage = () => (
  <OnlyDuringRegistration>
    <ReferralSourceStep />
  </OnlyDuringRegistration>
);
