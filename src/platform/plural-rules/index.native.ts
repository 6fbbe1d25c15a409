// The phone's engine has no Intl.PluralRules.
import 'intl-pluralrules'
