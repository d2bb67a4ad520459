// On phones the view inside an animated one takes the class names by itself.
export {};
