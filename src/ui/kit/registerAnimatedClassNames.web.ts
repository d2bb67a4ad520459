import { cssInterop } from 'nativewind';
import Animated from 'react-native-reanimated';

// Allows `className` on animated views. These lines are not in `theme/registerClassNames.ts`,
// because the first page would then have to load the animation library.
cssInterop(Animated.View, { className: 'style' });
cssInterop(Animated.Text, { className: 'style' });
cssInterop(Animated.ScrollView, {
  className: 'style',
  contentContainerClassName: 'contentContainerStyle',
});
