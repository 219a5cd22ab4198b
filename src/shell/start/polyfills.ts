// For Safari before version 17.
URL.canParse ??= (address, base) => {
  try {
    new URL(address, base)
    return true
  } catch {
    return false
  }
}
