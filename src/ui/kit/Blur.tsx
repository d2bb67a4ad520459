export { BlurView as Blur } from 'expo-blur';
