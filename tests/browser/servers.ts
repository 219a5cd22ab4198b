// What the browser tests talk to: the services host with a diagnostics build.
import '../../services/main'
