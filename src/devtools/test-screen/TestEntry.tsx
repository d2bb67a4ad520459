import { router } from 'expo-router';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from '@/ui/kit/Button';
import { useCanUseDevtools } from './useCanUseDevtools';

/** The button that opens the developer tools. Only visible to testers and developers. */
export function TestEntry() {
  const { top } = useSafeAreaInsets();
  if (!useCanUseDevtools()) return null;
  return (
    <Button
      text="TEST"
      className="absolute left-4 min-h-11 rounded-full bg-text/10 px-4"
      textClassName="text-[14px]"
      style={{ top: top + 8 }}
      onPress={() => router.navigate('/test')}
    />
  );
}
