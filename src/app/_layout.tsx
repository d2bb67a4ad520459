import '@/ui/theme/global.css';
import { Stack } from 'expo-router';

export default function RootLayout() {
  return <Stack />;
}
