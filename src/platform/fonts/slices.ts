// Only browsers have the faces in slices.
export {}
