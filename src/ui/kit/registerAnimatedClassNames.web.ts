import { cssInterop } from 'nativewind';
import Animated from 'react-native-reanimated';

// Registered here and not with the theme's other components, because the first page of the app does
// not load animated views.
cssInterop(Animated.View, { className: 'style' });
cssInterop(Animated.Text, { className: 'style' });
cssInterop(Animated.ScrollView, {
  className: 'style',
  contentContainerClassName: 'contentContainerStyle',
});
