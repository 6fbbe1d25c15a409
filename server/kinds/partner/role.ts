import {json, text} from '../../store/fields'
import {record} from '../../store/kind'
import {refuseComma} from '../basedata/names'

export const role = record({
  title: '岗位',
  fields: {
    name: text({need: '岗位名称', search: true, order: true}),
    /** By which the server and the app know a role: "gm" is the general manager, "designer" may design styles. */
    code: text({computed: true}),
    /** The ids of `permissionMap` that the role has been granted, joined by commas. */
    funcCodes: text({computed: true, hidden: true}),
    /** By column: 1 read, 2 fill in, 4 change, added up. */
    columnRights: json<Record<string, number>>({computed: true, hidden: true}),
  },
  unique: ['name'],
})

role.rules = {
  work({name}) {
    refuseComma(name)
  },
}
