const { transformIgnorePatterns } = require('jest-expo/jest-preset');

const shared = {
  // These libraries come as modules that only the browser and the bundler read as they are.
  transformIgnorePatterns: transformIgnorePatterns.map((pattern) =>
    pattern.replace('(?!(', '(?!(jose|franc-min|trigram-utils|n-gram|collapse-white-space|'),
  ),
  setupFiles: ['<rootDir>/scripts/jest/setup.ts'],
  setupFilesAfterEnv: ['<rootDir>/scripts/jest/expectedLogs.ts'],
  moduleNameMapper: {
    '^@/platform/database$': '<rootDir>/src/platform/database/testing',
    // All texts at once, as on a phone.
    '^@/locales$': '<rootDir>/src/locales/index.ts',
    '^@/(.*)$': '<rootDir>/src/$1',
  },
  modulePathIgnorePatterns: [
    '<rootDir>/dist',
    '<rootDir>/android',
    '<rootDir>/ios',
    '<rootDir>/.cache',
  ],
};

/** Plain logic runs on the web preset, which starts faster; drawn things on the phones' one. */
module.exports = {
  // A machine may be busy or slow; what measures speed belongs to the bench.
  testTimeout: 60_000,
  projects: [
    {
      ...shared,
      displayName: 'logic',
      preset: 'jest-expo/web',
      testMatch: ['<rootDir>/{src,scripts}/**/*.test.ts'],
    },
    {
      ...shared,
      displayName: 'components',
      preset: 'jest-expo/ios',
      setupFiles: [...shared.setupFiles, '<rootDir>/scripts/jest/phone.ts'],
      setupFilesAfterEnv: [...shared.setupFilesAfterEnv, '<rootDir>/scripts/jest/patience.ts'],
      resolver: 'react-native-worklets/jest/resolver',
      testMatch: ['<rootDir>/src/**/*.test.tsx'],
    },
    {
      displayName: 'backend',
      testEnvironment: 'node',
      transform: { '\\.[jt]sx?$': ['babel-jest', { presets: ['babel-preset-expo'] }] },
      transformIgnorePatterns: ['/node_modules/(?!jose/)'],
      moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1' },
      testMatch: ['<rootDir>/backend/**/*.test.ts'],
    },
  ],
};
