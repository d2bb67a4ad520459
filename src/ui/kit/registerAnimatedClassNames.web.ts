import { cssInterop } from 'nativewind';
import Animated from 'react-native-reanimated';

// Not registered with the theme's other components, because the first page does not load animated
// views.
cssInterop(Animated.View, { className: 'style' });
cssInterop(Animated.Text, { className: 'style' });
cssInterop(Animated.ScrollView, {
  className: 'style',
  contentContainerClassName: 'contentContainerStyle',
});
