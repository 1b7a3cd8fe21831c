/*
 * Gathers the line icons of lucide and the app's own tab drawings in one table, so that other code
 * asks for an icon by name. An entry is a list of tag and attribute pairs, which iconMarkup writes
 * out as SVG text.
 */
import * as glyph from 'lucide'
import { careTeam, community, explore, home, me } from './tabIcons.ts'

/** Every icon of the app by name. A new one is a line here; the build keeps only these. */
export const icons = {
  home,
  explore,
  clinical: careTeam,
  community,
  me,

  'arrow-down': glyph.ArrowDown,
  'arrow-left': glyph.ArrowLeft,
  'arrow-up': glyph.ArrowUp,
  backspace: glyph.Delete,
  bell: glyph.Bell,
  book: glyph.BookOpen,
  calendar: glyph.Calendar,
  chart: glyph.ChartLine,
  check: glyph.Check,
  'chevron-left': glyph.ChevronLeft,
  'chevron-right': glyph.ChevronRight,
  'circle-minus': glyph.CircleMinus,
  clock: glyph.Clock,
  close: glyph.X,
  edit: glyph.Pencil,
  eye: glyph.Eye,
  'eye-off': glyph.EyeOff,
  file: glyph.FileText,
  lock: glyph.Lock,
  message: glyph.MessageCircle,
  minus: glyph.Minus,
  more: glyph.Ellipsis,
  offline: glyph.WifiOff,
  pause: glyph.Pause,
  phone: glyph.Phone,
  plus: glyph.Plus,
  search: glyph.Search,
  settings: glyph.Settings,
  share: glyph.Share2,
  smile: glyph.Smile,
  trash: glyph.Trash2,
  video: glyph.Video,
  warning: glyph.TriangleAlert,
  wind: glyph.Wind,
} satisfies Record<string, glyph.IconNode>

/**
 * Taken from the keys, which `satisfies` keeps exact: removing an entry breaks the build wherever
 * its name is still used.
 */
export type IconName = keyof typeof icons
