// Only browsers load fonts in slices.
export {}
