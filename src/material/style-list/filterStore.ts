import {chooseRow, isDisabledRow, oneOfRow, SearchFilterStore, SearchType} from '@/component/lists/search-filter-store'
import {store} from '@/core/store'

const staff = {patternMaker: '样板师', technologist: '工艺师', carTypesetter: '车版师', paperMaker: '纸样师'}

@store
export class MatFilterStore extends SearchFilterStore {
  setUpSearchData() {
    this.setRows([
      isDisabledRow({withAll: true}),
      {key: 'classId', type: SearchType.SearchTypeCategory, title: '类别', placeholder: '选择类别'},
      chooseRow('year', '年份', 'year'),
      chooseRow('season', '季节', 'season'),
      chooseRow('designer', '设计师', 'staff', {roleCode: 'designer'}),
      ...Object.entries(staff).map(([key, title]) => chooseRow(key, title, 'staff')),
      oneOfRow('fabricConfigFlag', '面料情况', [
        {title: '无面料', paramValue: '0'},
        {title: '有面料', paramValue: '1'},
      ]),
      oneOfRow('accessoriesConfigFlag', '辅料情况', [
        {title: '无辅料', paramValue: '0'},
        {title: '有辅料', paramValue: '1'},
      ]),
    ])
  }
}
