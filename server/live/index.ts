/** Lives, their recordings, and what is shown around them. */
import './chatter.ts'
import './films.ts'
import './lists.ts'
import './panels.ts'
import './protocol.ts'
