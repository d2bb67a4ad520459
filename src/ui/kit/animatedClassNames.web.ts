import { cssInterop } from 'nativewind';
import Animated from 'react-native-reanimated';

// Apart from the theme's other class names, because the first page does without animated views.
cssInterop(Animated.View, { className: 'style' });
cssInterop(Animated.Text, { className: 'style' });
cssInterop(Animated.ScrollView, {
  className: 'style',
  contentContainerClassName: 'contentContainerStyle',
});
