// On phones, animated views support class names without registration.
export {};
