import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { isIos } from '@/core/app';
import { useProfile } from '@/core/profile';
import { Button } from '@/ui/kit';
import { GenderChoice } from '../profile';
import { ProceedButton } from '../sign-in/ProceedButton';
import { RegisteringOnly } from './RegisteringOnly';
import { StepPage } from './StepPage';
import { useStep } from './useStep';

type Gender = 'male' | 'female';

const showSource = () => router.push('/register/source');

function ProfileStep() {
  const { t } = useTranslation();
  const { profile, update } = useProfile();
  const [chosen, setChosen] = useState<Gender>();
  const known = profile.gender === 'other' ? undefined : profile.gender;
  // The answer may be there already, when the page was loaded anew.
  const gender = chosen ?? known;

  const save = async () => {
    await update({ gender });
    return true;
  };
  const { isBusy, goOn } = useStep(save, showSource);

  return (
    <StepPage
      step={2}
      title={t('选择你的性别')}
      foot={
        <>
          {isIos ? (
            <Button
              className="min-h-11 self-center px-6"
              textClassName="text-[14px] text-text/70"
              text={t('跳过')}
              onPress={showSource}
            />
          ) : null}
          <ProceedButton disabled={!gender} isBusy={isBusy} text={t('下一步')} onPress={goOn} />
        </>
      }
    >
      <View className="-mx-3 mt-20 self-stretch">
        <GenderChoice value={gender} onChoose={setChosen} />
      </View>
    </StepPage>
  );
}

/** As whom the roles will see the user. */
export const ProfilePage = () => (
  <RegisteringOnly>
    <ProfileStep />
  </RegisteringOnly>
);
