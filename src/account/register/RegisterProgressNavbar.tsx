import { router, type Href } from 'expo-router';
import { Text } from 'react-native';
import { Navbar } from '@/ui/kit';

export const MAX_STEP = 3;

const REGISTRATION_ROUTES: Href[] = ['/register/username', '/register/profile', '/register/source'];

interface RegisterProgressNavbarProps {
  currentStep: number;
  totalSteps?: number;
  onBack?: () => void;
}

export function RegisterProgressNavbar({
  currentStep,
  totalSteps = MAX_STEP,
  onBack,
}: RegisterProgressNavbarProps) {
  const goBack = () => {
    if (router.canGoBack()) router.back();
    // After a page reload, the router does not know the previous steps, so open the previous step
    // by its route.
    else router.replace(REGISTRATION_ROUTES[currentStep - 2] ?? '/');
  };
  return (
    <Navbar
      transparent
      showBack={currentStep > 1}
      onPressBack={onBack ?? goBack}
      right={
        <Text
          allowFontScaling={false}
          aria-label={`${currentStep}/${totalSteps}`}
          className="text-[16px] font-bold leading-6 text-text"
        >
          {currentStep}
          <Text className="text-text/70">/{totalSteps}</Text>
        </Text>
      }
    />
  );
}
