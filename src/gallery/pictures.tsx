import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Group} from '@/component/basics/group'
import {Page} from '@/component/basics/page'
import {r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {BannerView} from '@/component/pictures/banner-view'
import {type ImageDoc, ImageGridUploader} from '@/component/pictures/image-grid-uploader'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {cloths} from './cloths'
import type {Examples} from './frame'

/** An address behind which there is nothing. */
const noPicture = 'data:image/png;base64,AA'
const thumb = {width: 56, height: 56, borderRadius: 6}

const Thumbs = () => (
  <Page>
    <NavigationHeader titleItem="缩略图" />
    <Card style={{padding: r(12), flexDirection: 'row', alignItems: 'center', gap: 12}}>
      <ImageThumbView url={cloths} style={thumb} />
      <ImageThumbView url={cloths} showIndex={2} style={thumb} />
      <ImageThumbView url={cloths} showIndex={3} disableBrowser style={thumb} />
      <ImageThumbView style={thumb} />
      <ImageThumbView url={[{uri: noPicture, org: noPicture}]} style={thumb} />
    </Card>
    <Group>
      <FormEditCell
        title="加工厂签名"
        value={<ImageThumbView url={cloths.slice(1, 2)} style={{width: 72, height: 36}} />}
      />
    </Group>
  </Page>
)

function Uploader() {
  const [pictures, setPictures] = useState<ImageDoc[]>(cloths)
  const [attachments, setAttachments] = useState<ImageDoc[]>(cloths.slice(0, 1))
  return (
    <Page>
      <NavigationHeader titleItem="上传图片" />
      <ScrollView>
        <Card>
          <Txt bold style={{paddingHorizontal: r(12), paddingTop: 12}}>
            款式图片
          </Txt>
          <ImageGridUploader originDocArray={pictures} onSourceChange={setPictures} maxNumberOFImage={9} />
        </Card>
        <Card>
          <Txt bold style={{paddingHorizontal: r(12), paddingTop: 12}}>
            附件详情
          </Txt>
          <ImageGridUploader
            originDocArray={attachments}
            onSourceChange={setAttachments}
            maxNumberOFImage={6}
            numberOFCol={5}
            imageBorderRadius={6}
          />
        </Card>
        <View style={{height: 16}} />
      </ScrollView>
    </Page>
  )
}

const Banner = () => (
  <Page>
    <NavigationHeader titleItem="轮播图" />
    <BannerView dataSource={cloths.map(({uri}) => uri)} containerStyle={{width: Screen.width, height: Screen.width}} />
  </Page>
)

export const pictures: Examples = {轮播图: Banner, 缩略图: Thumbs, 上传图片: Uploader}
