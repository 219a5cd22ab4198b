// Shows an error if one of the app's scripts can't be loaded. The build inserts TEXTS above, the
// messages by language.

function showFailure({ target }) {
  if (target.tagName !== 'SCRIPT' || document.getElementById('failure')) return
  let lang = navigator.language
  try {
    lang = localStorage.getItem('tavolin.language') ?? lang
  } catch {}
  const isHant = /-hant\b|^zh-(tw|hk|mo)\b/i.test(lang)
  const texts = TEXTS[isHant ? 'zh-Hant' : lang.split('-')[0]] ?? TEXTS.en
  const failure = document.createElement('div')
  failure.id = 'failure'
  failure.role = 'alert'
  for (const [i, tag] of ['h1', 'p', 'button'].entries()) {
    const part = failure.appendChild(document.createElement(tag))
    part.textContent = texts[i]
  }
  failure.lastChild.onclick = () => location.reload()
  const start = document.getElementById('start')
  start.removeAttribute('aria-hidden')
  start.append(failure)
}

// Errors of script elements don't bubble, so this listens in the capture phase.
addEventListener('error', showFailure, true)
// The page's own scripts have run at that point. The app itself reports errors of later ones.
addEventListener('DOMContentLoaded', () => removeEventListener('error', showFailure, true))
