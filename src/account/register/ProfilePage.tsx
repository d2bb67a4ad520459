import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { isIos } from '@/core/app';
import { useProfile } from '@/core/profile';
import { Button } from '@/ui/kit';
import { GenderChoice } from '../profile';
import { ProceedButton } from '../sign-in/ProceedButton';
import { OnlyDuringRegistration } from './OnlyDuringRegistration';
import { RegistrationStepPage } from './RegistrationStepPage';
import { useRegistrationStep } from './useRegistrationStep';

type Gender = 'male' | 'female';

const openReferralSourcePage = () => router.push('/register/source');

function GenderStep() {
  const { t } = useTranslation();
  const { profile, update } = useProfile();
  const [chosen, setChosen] = useState<Gender>();
  const savedGender = profile.gender === 'other' ? undefined : profile.gender;
  // After a reload of the page, `chosen` is empty, but the profile may already contain the user's
  // choice.
  const gender = chosen ?? savedGender;

  // If the user presses "skip" while the gender is being saved, `submit` does not open the next page
  // a second time.
  const { isBusy, submit } = useRegistrationStep(() => update({ gender }), openReferralSourcePage);

  return (
    <RegistrationStepPage
      step={2}
      title={t('选择你的性别')}
      footer={
        <>
          {isIos ? (
            <Button
              className="min-h-11 self-center px-6"
              textClassName="text-[14px] text-text/70"
              text={t('跳过')}
              onPress={openReferralSourcePage}
            />
          ) : null}
          <ProceedButton disabled={!gender} isBusy={isBusy} text={t('下一步')} onPress={submit} />
        </>
      }
    >
      <View className="-mx-3 mt-20 self-stretch">
        <GenderChoice value={gender} onChoose={setChosen} />
      </View>
    </RegistrationStepPage>
  );
}

/** The step in which new users choose their gender. */
export const ProfilePage = () => (
  <OnlyDuringRegistration>
    <GenderStep />
  </OnlyDuringRegistration>
);
