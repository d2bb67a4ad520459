import { BlurView } from 'expo-blur';
import { GlassView } from 'expo-glass-effect';
import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { cssInterop } from 'nativewind';
import Animated from 'react-native-reanimated';

// Views from outside the platform's own set read class names only after being told so.
cssInterop(Animated.View, { className: 'style' });
cssInterop(Animated.Text, { className: 'style' });
cssInterop(Animated.ScrollView, {
  className: 'style',
  contentContainerClassName: 'contentContainerStyle',
});
cssInterop(BlurView, { className: 'style' });
cssInterop(GlassView, { className: 'style' });
cssInterop(Image, { className: 'style' });
cssInterop(LinearGradient, { className: 'style' });
