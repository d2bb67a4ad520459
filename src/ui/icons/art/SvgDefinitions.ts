import type { ComponentType, PropsWithChildren } from 'react';
import { Defs } from 'react-native-svg';

/** `Defs` with the `children` prop, which is missing in the SVG library's types for browsers. */
export const SvgDefinitions = Defs as ComponentType<PropsWithChildren>;
