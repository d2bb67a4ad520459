import { BlurView } from 'expo-blur';
import { GlassView } from 'expo-glass-effect';
import { LinearGradient } from 'expo-linear-gradient';
import { cssInterop } from 'nativewind';

// NativeWind supports class names on components of other libraries only after they are registered.
cssInterop(BlurView, { className: 'style' });
cssInterop(GlassView, { className: 'style' });
cssInterop(LinearGradient, { className: 'style' });
