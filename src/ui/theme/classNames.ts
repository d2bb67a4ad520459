import { BlurView } from 'expo-blur';
import { GlassView } from 'expo-glass-effect';
import { LinearGradient } from 'expo-linear-gradient';
import { cssInterop } from 'nativewind';

// Views from outside the platform's own set read class names only after being told so.
cssInterop(BlurView, { className: 'style' });
cssInterop(GlassView, { className: 'style' });
cssInterop(LinearGradient, { className: 'style' });
